#pragma once

#include <QAbstractListModel>
#include <QFrame>

class QLineEdit;
class QListView;
class QPushButton;

namespace toolkit {

// The values of a filter list, and those of them that the search line leaves.
class FilterListModel : public QAbstractListModel
{
    Q_OBJECT

public:
    using QAbstractListModel::QAbstractListModel;

    void setValues(const QStringList &texts, const QList<bool> &checked);
    void search(const QString &text);

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

    void toggle(int row);
    void checkOnly(int row);
    // The places of the ticked values in the whole list.
    QList<int> checked() const;

private:
    QStringList m_texts;
    QList<bool> m_checked;
    QList<int> m_found;
};

// Drops from the filter button of a header: a search line, the column's values with a box each, and the ways to
// show all rows or to write a condition. A click on a text filters by that value alone, one on a box by several.
class FilterList : public QFrame
{
    Q_OBJECT

public:
    explicit FilterList(QWidget *parent);

    void open(const QRect &globalButton, const QStringList &values, const QList<bool> &checked);

signals:
    void valuesChosen(const QList<int> &places);
    void allChosen();
    void conditionWanted();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    bool handleKey(int key);
    void chooseAt(const QPoint &point);
    void choose(int row);
    void toggle(int row);

    FilterListModel m_model;
    QLineEdit *m_search;
    QListView *m_view;
    QPushButton *m_all;
    QPushButton *m_condition;
};

} // namespace toolkit
