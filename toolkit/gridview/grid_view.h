#pragma once

#include "cell_range.h"
#include "grid_data.h"
#include "grid_editing.h"
#include "grid_filter_ui.h"
#include "grid_handlers.h"
#include "grid_row_source.h"
#include "toolkit/banded/banded_view.h"

namespace toolkit {

class GroupByBox;

struct GridOptions
{
    bool sorts = true; // by a click on a header: with Shift behind the other columns, with Ctrl no longer
    bool groupFooters = false; // totals of a group below it, instead of in its row
    bool groupByBox = false;
    int groupByMargin = 3;
    QString groupByHint; // while nothing is grouped

    bool edits = false;
    bool editsAtOnce = false; // a cell opens as soon as it has the focus
    bool appends = false; // going down from the last row begins a new record
    bool inserts = false;
    bool deletes = false;
    bool cancelsOnExit = false; // a new record that nothing was written into ends when the grid is left
    bool tabMovesCells = true; // and at the end of a row goes on in the next one
};

// The grid: the records of a table with groups, totals, sorting and filters, edited in place. What it shows is worked
// out by GridData, which works alone too; this widget paints it and takes the user's mouse and keys.
class GridView : public BandedView
{
    Q_OBJECT

public:
    explicit GridView(QWidget *parent = nullptr);
    ~GridView() override;

    GridData &data() { return m_data; }
    const GridData &data() const { return m_data; }
    GridHandlers gridHandlers;
    const GridOptions &gridOptions() const { return m_options; }
    // For changes in one statement: grid.changeGridOptions().edits = true;
    GridOptions &changeGridOptions();

    // One column for each field of the table: column and item have the same number. Clearing takes the editors too.
    void createColumns();
    void clearColumns();
    // What edits and paints the cells of a column; without one they are lines of text.
    void setEditor(int column, std::unique_ptr<CellEditor> editor) { m_editing.setEditor(column, std::move(editor)); }
    CellEditor &editor(int column) { return m_editing.editorOf(column); }
    GridEditing &editing() { return m_editing; }

    // The user's or the program's way to another cell. The open editor is accepted first; where that or a handler
    // refuses, the focus stays. Negative: the present row or column.
    void focusCell(int row, int column);
    void focusLastRow(); // opening the group that stands there

    // The selected cells. Moving the focus makes it the focused cell, unless Shift is held.
    const CellRange &selectedRange() const { return m_range; }
    void selectRange(const CellRange &range);
    void selectRows(int first, int last);
    void selectAll();
    void copySelection(bool withCaptions = false);
    // Tab-separated texts go into the cells from the selection's upper left on, as far as these can be edited.
    void paste(const QString &text);

    int groupByBoxHeight() const;
    int groupFooterHeight() const;
    GridFilterUi &filterUi() { return m_filterUi; }

protected:
    int focusedRow() const override { return m_data.focusedRow(); }
    int focusedColumn() const override { return m_data.focusedItem(); }
    void moveFocus(int row, int column) override;
    bool isSelected(int row, int column) const override;

    bool useKey(QKeyEvent &event) override;
    void pressRows(const BandedHit &hit, QMouseEvent &event) override;
    void doubleClickRows(const BandedHit &hit) override;
    void dragAcrossRows(const BandedHit &hit) override;
    void clickHeader(int column, Qt::KeyboardModifiers modifiers) override;
    void pressFilterButton(int column) override;
    bool takesHeader(int column, const QPoint &point) const override;
    void takeHeader(int column, const QPoint &point) override;

    HitPart partOfCell(const BandedHit &hit) const override;
    void paintRow(QPainter &painter, int row, const QRect &rect) override;
    void paintIndicator(QPainter &painter, int row, const QRect &rect) override;
    void paintContent(const CellPaint &cell) const override;
    void placesChanged() override;

    bool event(QEvent *event) override;
    bool focusNextPrevChild(bool next) override;

private:
    friend class GridEditing;

    void noteRows();
    void noteFocus();
    void showMarks();
    void openAtOnce();
    void enter();
    void leave();

    // Keys
    bool useGroupKey(QKeyEvent &event, int row);
    bool useRecordKey(QKeyEvent &event);
    bool useClipboardKey(int key);
    bool dropDown(const QKeyEvent &event);
    bool goDown();
    bool goToNextCell(int step);
    bool cancelStep();
    void toggleGroup(int row);
    void sortBy(int column, Qt::KeyboardModifiers modifiers);

    // Painting
    void paintGroupRow(QPainter &painter, int row, const QRect &rect);
    std::vector<Span> paintTotals(const CellPaint &strip);
    void paintCaption(CellPaint caption, const std::vector<Span> &totals) const;
    void paintGroupFooter(QPainter &painter, int row, const QRect &rect);
    QString groupCaption(int row) const;
    QRect expandButtonRect(int row, const QRect &rect) const;

    GridData m_data;
    GridRowSource m_rowSource{*this};
    GridOptions m_options;
    GridEditing m_editing{*this};
    GridFilterUi m_filterUi{*this};
    GroupByBox *m_groupByBox;
    CellRange m_range;
    bool m_extendsRange = false;
};

} // namespace toolkit
