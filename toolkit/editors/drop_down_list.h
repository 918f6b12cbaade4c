#pragma once

#include <QListWidget>
#include <functional>

namespace toolkit {

// The list below a DropDownEdit. It never has the focus: it takes the keys that move in it from the edit.
class DropDownList : public QListWidget
{
    Q_OBJECT

public:
    explicit DropDownList(QWidget *parent = nullptr);

    void setRowsShown(int rows) { m_rowsShown = rows; }
    int rowHeight() const;
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return {1, 1}; }

    // Draws an entry on the background that stands there already; "highlighted" is the entry that Enter takes.
    std::function<void(QPainter &painter, const QRect &bounds, const QListWidgetItem &item, bool highlighted)>
        paintEntry;

signals:
    // The user has moved the selection by key.
    void moved();
    // The user has clicked an entry.
    void chosen();

protected:
    bool eventFilter(QObject *edit, QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;

private:
    bool moveBy(int key);

    int m_rowsShown = 25;
};

} // namespace toolkit
