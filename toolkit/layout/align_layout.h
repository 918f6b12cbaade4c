#pragma once

#include <QLayout>
#include <memory>
#include <vector>

namespace toolkit {

// Docks children to the edges of their parent, from the outside in: by rank, and in the order in which they came where
// ranks are equal. A docked child keeps its own height (top, bottom) or width (left, right); "Client" ones take the
// rest, on top of each other. Children that are not docked keep their place, or follow the edges they are anchored to.
// Hidden children take no place.
//
// Positions are right as soon as dock() or arrange() returns, also when nothing has been shown yet.
class AlignLayout : public QLayout
{
    Q_OBJECT

public:
    enum Edge { None, Top, Bottom, Left, Right, Client };

    // The layout of the widget, made when it has none.
    static AlignLayout &of(QWidget *parent);

    void dock(QWidget *child, Edge edge, int rank = 0);
    void anchor(QWidget *child, Qt::Edges edges); // of a child that is not docked
    Edge edgeOf(const QWidget *child) const;
    int rankOf(const QWidget *child) const;

    // Places the children now, and theirs. Needed after a docked child got another size by program.
    void arrange();

    void addItem(QLayoutItem *item) override;
    QLayoutItem *itemAt(int index) const override;
    QLayoutItem *takeAt(int index) override;
    int count() const override;
    QSize sizeHint() const override;
    QSize minimumSize() const override;
    void setGeometry(const QRect &area) override;

private:
    explicit AlignLayout(QWidget *parent);

    struct Entry
    {
        std::unique_ptr<QLayoutItem> item;
        Edge edge = None;
        int rank = 0;
        Qt::Edges anchors = Qt::TopEdge | Qt::LeftEdge;
    };
    Entry *find(const QWidget *child);
    const Entry *find(const QWidget *child) const;
    void place(const QRect &area);
    void follow(const Entry &entry, const QSize &before, const QSize &now) const;

    std::vector<Entry> m_entries;
    QSize m_placedSize;
};

} // namespace toolkit
