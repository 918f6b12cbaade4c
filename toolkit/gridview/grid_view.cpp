/*
 * Joins the banded widget to GridData, which decides what rows there are and where the focus
 * stands. Requests such as focusCell() go to m_data, and its signals come back to noteRows() and
 * noteFocus(), which drop the old selection, bring the display up to date and let the editor
 * follow. Before the focus moves or leaves, the open editor has to accept, and its refusal stops
 * the step. The selection in m_range counts places among the visible columns, not column numbers,
 * so the two have to be converted with visible().indexOf().
 */
#include "grid_view.h"

#include "group_by_box.h"
#include "toolkit/core/raise_event.h"
#include "toolkit/focus/focus_scopes.h"

#include <QApplication>

namespace toolkit {

// m_rowSource is a member and thus constructed after the base that receives it: the constructor of
// BandedView may keep the reference, but must not call through it.
GridView::GridView(QWidget *parent)
    : BandedView(m_rowSource, parent)
    , m_groupByBox(new GroupByBox(this))
{
    m_groupByBox->hide();
    // Passes no modifier, yet the other columns stay sorted: sortBy() clears them only for a
    // column that is not grouped.
    connect(m_groupByBox, &GroupByBox::clicked, this, [this](int column) { sortBy(column, Qt::NoModifier); });
    connect(m_groupByBox, &GroupByBox::moved, this, [this](int column, int place) { m_data.groupBy(column, place); });
    connect(m_groupByBox, &GroupByBox::pulledOut, this, [this](int column) { m_data.ungroup(column); });
    connect(&m_data, &GridData::rowsChanged, this, &GridView::noteRows);
    connect(&m_data, &GridData::recordChanged, this, [this] {
        updateRow(focusedRow());
        m_editing.follow();
    });
    connect(&m_data, &GridData::focusChanged, this, &GridView::noteFocus);
    m_data.collectTyped = [this] { m_editing.collect(); };
    // Whoever gives the focus is still at work on this widget, which the program may want to end or fill.
    const auto enterLater = [this] { QMetaObject::invokeMethod(this, &GridView::enter, Qt::QueuedConnection); };
    // Leaving is handled at once, entering only from the event loop. By then the focus may have
    // gone elsewhere, which is why enter() checks it again.
    FocusScopes::watch(this, {enterLater, [this] { leave(); }});
}

GridView::~GridView()
{
    // The focus leaves while parts of the view are gone already.
    FocusScopes::watch(this, {});
}

GridOptions &GridView::changeGridOptions()
{
    // The call makes the announcement, not the assignment that follows it. Ask for the options
    // anew for each change, as a write through a kept reference tells nobody.
    rowsChanged();
    return m_options;
}

// --- Columns ---

void GridView::createColumns()
{
    const GridUpdate update(m_data);
    clearColumns();
    m_data.createItems();
    for (int item = 0; item < m_data.itemCount(); ++item) {
        // Hidden fields get a column too. Leaving one out would shift all later columns against
        // their items, and the two are used as the same number throughout.
        BandedColumn column;
        column.tag = m_data.item(item).fieldName;
        column.caption = column.tag;
        // Without a field the item's name stays as the caption, and the column keeps its default
        // visibility.
        if (const TableField *field = m_data.field(item)) {
            column.caption = field->display.label;
            column.visible = field->display.visible;
        }
        if (m_data.item(item).kind == ValueKind::Number)
            column.alignment = Qt::AlignRight;
        columns().add(column);
    }
}

void GridView::clearColumns()
{
    // The editors go first, while the columns and items they belong to still exist.
    m_editing.clear();
    columns().clear();
    m_data.clearItems();
}

// --- Following the data ---

void GridView::noteRows()
{
    // Row numbers may now mean other records, so the range cannot be kept. It is emptied directly
    // and not by selectRange(), so selectionChanged is not raised here.
    m_range = {};
    m_rowSource.askForHeights();
    rowsChanged();
    showMarks();
    m_editing.follow();
}

void GridView::noteFocus()
{
    // Any move of the focus empties the range, also one by the program. moveFocus() therefore
    // saves the old range before it moves and sets the new one afterwards.
    m_range = {};
    updateHeader();
    viewport()->update();
    m_editing.follow();
}

// Whatever else of the view depends on the data: the marks in headers, the box above, the bar below.
void GridView::showMarks()
{
    QList<GroupByBox::Group> groups;
    for (int column = 0; column < columns().count(); ++column) {
        const BandedColumn &shown = columns()[column];
        const SortOrder sort = m_data.sortOrder(column);
        const bool filtered = m_filterUi.isFiltered(column);
        if (shown.sort != sort || shown.filtered != filtered) {
            columns().change(column).sort = sort;
            columns().change(column).filtered = filtered;
        }
    }
    for (int column : m_data.groupedItems()) {
        // A caption may have several lines in the header, but gets one in the box: "Unit", line
        // break, "price" becomes "Unit price".
        const QString caption = columns()[column].caption.simplified();
        groups.append({column, caption, m_data.sortOrder(column)});
    }
    m_groupByBox->setGroups(groups);
    m_filterUi.showFilter();
}

int GridView::groupByBoxHeight() const
{
    return m_options.groupByBox ? m_groupByBox->sizeHint().height() : 0;
}

// Zero also means that there are no footers at all; paintRow() relies on this to give the whole
// rectangle to the row.
int GridView::groupFooterHeight() const
{
    const bool hasTotals = std::any_of(m_data.totals().begin(), m_data.totals().end(),
        [](const GridTotal &total) { return total.group != TotalKind::None; });
    return m_options.groupFooters && hasTotals ? defaultRowHeight() : 0;
}

// The strips above and below the rows take their room from the viewport, which then has to be arranged again.
void GridView::placesChanged()
{
    m_groupByBox->setHint(m_options.groupByHint);
    m_groupByBox->setMargin(m_options.groupByMargin);
    const QMargins strips(0, groupByBoxHeight(), 0, m_filterUi.barHeight());
    // Only on a real difference: setting the margins resizes the viewport and asks for another
    // arrangement, which without this test could go on without end.
    if (strips != viewportMargins()) {
        setViewportMargins(strips);
        rowsChanged();
    }

    // Read after the margins are set, in the view's coordinates. With a box 40 high and rows from
    // 41 on, the box is placed at 1; the bar starts one pixel below the last row of pixels.
    const QRect rows = viewport()->geometry();
    m_groupByBox->setVisible(m_options.groupByBox);
    m_groupByBox->setGeometry(rows.left(), rows.top() - strips.top(), rows.width(), strips.top());
    m_filterUi.placeBar(QRect(rows.left(), rows.bottom() + 1, rows.width(), strips.bottom()));
    m_editing.place();
}

// --- Focus ---

void GridView::focusCell(int row, int column)
{
    if (!m_editing.accept())
        return;
    // The row goes first: if it is refused, the column must not change either.
    if (row >= 0 && !m_data.focusRow(row))
        return;
    if (column >= 0)
        m_data.focusItem(column);
}

void GridView::moveFocus(int row, int column)
{
    const auto focusedPlace = [this] { return int(columns().visible().indexOf(focusedColumn())); };
    // Where the program gave the focus, a range begins there.
    const CellRange focused{focusedPlace(), focusedRow(), focusedPlace(), focusedRow()};
    // Has to be read before focusCell(), since noteFocus() empties the range.
    const CellRange before = m_range.isEmpty() ? focused : m_range;
    focusCell(row, column);
    showRow(focusedRow());
    showColumn(focusedColumn());

    // Built from where the focus really is now, which after a refusal is the old cell.
    CellRange range{focusedPlace(), focusedRow(), focusedPlace(), focusedRow()};
    // Left and top are the fixed corner, right and bottom follow the focus. From place 1 in row 4,
    // Shift+Down gives 1, 4, 1, 5, and Shift+Up gives 1, 4, 1, 3, with the bottom above the top.
    if (m_extendsRange && !before.isEmpty()) {
        range.left = before.left;
        range.top = before.top;
    }
    selectRange(range);
    if (range.isOneCell())
        openAtOnce();
}

void GridView::focusLastRow()
{
    focusCell(m_data.rowCount() - 1, -1);
    // Expanding adds rows behind the group, so the last row is worked out again. In a grid without
    // rows the first call passes -1, which leaves the row as it is.
    if (m_data.row(focusedRow()).isGroup) {
        m_data.setExpanded(focusedRow(), true);
        focusCell(m_data.rowCount() - 1, -1);
    }
}

void GridView::enter()
{
    if (!hasFocus() && !isAncestorOf(QApplication::focusWidget()))
        return;
    raiseEvent(this, gridHandlers.entered);
    // With a row but no column yet, the first visible column gets the focus; if there is none,
    // value() gives -1.
    if (focusedColumn() < 0 && focusedRow() >= 0)
        m_data.focusItem(columns().visible().value(0, -1));
    openAtOnce();
}

void GridView::openAtOnce()
{
    // Cells without a widget change when they are opened, which takes a key or a click of their own.
    if (m_options.editsAtOnce && hasFocus() && focusedColumn() >= 0 && editor(focusedColumn()).widget())
        m_editing.open(false);
}

void GridView::leave()
{
    // Refused, the focus is taken back and the left handler is not called, as the grid was not
    // really left.
    if (!m_editing.accept()) {
        // The cell holds something invalid: the user stays with it.
        editor(m_editing.column()).widget()->setFocus();
        return;
    }
    // Looked at only after accept(), because a text accepted just now can make the new record a
    // modified one, which has to be kept.
    LocalTable *table = m_data.table();
    if (m_options.cancelsOnExit && table && table->state() == LocalTable::State::Insert && !table->isModified())
        m_data.cancelEditing();
    raiseEvent(this, gridHandlers.left);
}

// --- Selection ---

bool GridView::isSelected(int row, int column) const
{
    // With a single cell or none, the whole focused row counts as selected; only a larger range is
    // tested cell by cell.
    if (m_range.isEmpty() || m_range.isOneCell())
        return row == focusedRow();
    return m_range.contains(int(columns().visible().indexOf(column)), row);
}

void GridView::selectRange(const CellRange &range)
{
    // An unchanged range raises no event, so callers may set it as often as they like.
    if (range == m_range)
        return;
    m_range = range;
    viewport()->update();
    raiseEvent(this, gridHandlers.selectionChanged);
}

void GridView::selectRows(int first, int last)
{
    // Five visible columns give the places 0 to 4. Without any, the right side stays at 0 instead
    // of becoming -1.
    selectRange({0, first, std::max(0, int(columns().visible().size()) - 1), last});
}

void GridView::selectAll()
{
    selectRows(0, m_data.rowCount() - 1);
}

} // namespace toolkit
