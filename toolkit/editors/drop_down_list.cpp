/*
 * Shows the entries of a popup and lets keys and mouse move one highlight, the current row, which
 * the delegate paints. Keys come from another widget through eventFilter, which hands them to
 * moveBy; mouse moves set the current row directly. Keys end in moved, a left release on an entry
 * in chosen, and both signals go out after the current row is set, so that a handler can read it.
 * The row height is the shared measure of painting, size hint and paging.
 */
#include "drop_down_list.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QStyledItemDelegate>
#include <algorithm>

namespace toolkit {
namespace {

class EntryDelegate : public QStyledItemDelegate
{
public:
    explicit EntryDelegate(DropDownList &list)
        : QStyledItemDelegate(&list)
        , m_list(list)
    {
    }

    QSize sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const override
    {
        // The height must be that of rowHeight, since sizeHint and moveBy reckon with it instead
        // of asking the view.
        return {QStyledItemDelegate::sizeHint(option, index).width(), m_list.rowHeight()};
    }

    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override
    {
        // Taken from the current row and not from the state in option, so that the entry looks the
        // same without the focus.
        const bool highlighted = m_list.currentRow() == index.row();
        const QPalette &palette = m_list.palette();
        painter->fillRect(option.rect, palette.brush(highlighted ? QPalette::Highlight : QPalette::Base));
        painter->setPen(palette.color(highlighted ? QPalette::HighlightedText : QPalette::Text));
        if (m_list.paintEntry) {
            m_list.paintEntry(*painter, option.rect, *m_list.item(index.row()), highlighted);
            return;
        }
        const QString text = index.data().toString();
        painter->drawText(option.rect.adjusted(3, 0, -3, 0), Qt::AlignVCenter | Qt::TextSingleLine, text);
    }

private:
    DropDownList &m_list;
};

} // namespace

DropDownList::DropDownList(QWidget *parent)
    : QListWidget(parent)
{
    setFrameStyle(QFrame::NoFrame);
    setFocusPolicy(Qt::NoFocus);
    setUniformItemSizes(true);
    setMouseTracking(true);
    setEditTriggers(NoEditTriggers);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollMode(ScrollPerItem);
    setItemDelegate(new EntryDelegate(*this));
}

int DropDownList::rowHeight() const
{
    return fontMetrics().height() + 6;
}

QSize DropDownList::sizeHint() const
{
    int width = 0;
    for (int row = 0; row < count(); ++row)
        width = std::max(width, fontMetrics().horizontalAdvance(item(row)->text()));
    // An empty list still gets the height of one row. With 40 entries and 25 rows shown the hint
    // is 25 rows high and has the scroll bar added to its width.
    const int rows = std::clamp(count(), 1, m_rowsShown);
    const int scrollBar = count() > rows ? verticalScrollBar()->sizeHint().width() : 0;
    return {width + 10 + scrollBar, rows * rowHeight()};
}

bool DropDownList::eventFilter(QObject *edit, QEvent *event)
{
    if (event->type() == QEvent::KeyPress) {
        const auto *key = static_cast<QKeyEvent *>(event);
        // Only plain keys move the highlight; Alt+Down or Shift+Up go on to the edit, as does each
        // key that moveBy turns down.
        return key->modifiers() == Qt::NoModifier && moveBy(key->key());
    }
    return QListWidget::eventFilter(edit, event);
}

bool DropDownList::moveBy(int key)
{
    // A page is one row less than fits, so that one entry stays in view: 200 pixels with rows of
    // 20 give 9. The maximum keeps a very low list moving.
    const int page = std::max(1, viewport()->height() / rowHeight() - 1);
    int row = currentRow();
    switch (key) {
    case Qt::Key_Down:
        ++row;
        break;
    case Qt::Key_Up:
        --row;
        break;
    case Qt::Key_PageDown:
        row += page;
        break;
    case Qt::Key_PageUp:
        row -= page;
        break;
    default:
        return false;
    }
    // At the ends the key is still consumed but moved is not emitted. Without a current row (-1),
    // Down and Up both lead to row 0.
    row = std::clamp(row, 0, count() - 1);
    if (count() > 0 && row != currentRow()) {
        setCurrentRow(row);
        emit moved();
    }
    return true;
}

void DropDownList::mousePressEvent(QMouseEvent *)
{
    // The choice falls when the button is let go, so that one press can also drag through the list.
}

void DropDownList::mouseMoveEvent(QMouseEvent *event)
{
    if (QListWidgetItem *under = itemAt(event->position().toPoint()))
        setCurrentItem(under);
}

void DropDownList::mouseReleaseEvent(QMouseEvent *event)
{
    QListWidgetItem *under = itemAt(event->position().toPoint());
    if (!under || event->button() != Qt::LeftButton)
        return;
    setCurrentItem(under);
    // Last, since whoever listens may delete the list.
    emit chosen();
}

// The second press of a quick double click ends here; its release still chooses.
void DropDownList::mouseDoubleClickEvent(QMouseEvent *)
{
}

} // namespace toolkit
