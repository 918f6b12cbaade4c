#pragma once

#include "banded_columns.h"
#include "banded_handlers.h"
#include "banded_look.h"
#include "column_layout.h"
#include "header_mouse.h"
#include "row_scroller.h"
#include "row_source.h"
#include "toolkit/core/liveness.h"

#include <QAbstractScrollArea>
#include <QBasicTimer>
#include <exception>
#include <optional>

namespace toolkit {

struct BandedOptions
{
    bool header = true;
    bool footer = false;
    int headerHeight = 0; // 0: the tallest caption's
    int rowHeight = 0; // 0: the text's height and 6 pixels
    int indicatorWidth = 0; // a strip before the first column, one field for each row
    bool horizontalLines = true;
    bool verticalLines = true;
    QColor lineColour; // invalid: from the palette
    bool hotTracking = true; // tints the row under the mouse
    bool movesColumns = true;
    bool sizesColumns = true;
    bool hidesColumns = false;
    bool dragsRows = false; // a cell that is pulled starts a drag
    bool searches = false; // typing goes to the row that begins so
    QString noDataText;
};

// What a grid and a tree with columns share: columns in three bands with headers and footers, scrolling, the
// mouse and the keys, over any source of rows. It paints everything itself, and only what is seen. Works the same
// before it is shown.
//
// A derived view says what has the focus and how it moves, and refines the rows: see the virtual functions.
class BandedView : public QAbstractScrollArea
{
    Q_OBJECT

public:
    ~BandedView() override;

    BandedHandlers handlers;

    BandedColumns &columns() { return m_columns; }
    const BandedColumns &columns() const { return m_columns; }
    const BandedOptions &options() const { return m_options; }
    // For changes in one statement: view.changeOptions().footer = true;
    BandedOptions &changeOptions();

    // Places in the viewport. Rows and columns that are not seen have empty rectangles.
    const ColumnLayout &columnLayout() const;
    int headerHeight() const;
    int footerHeight() const;
    int defaultRowHeight() const;
    QRect rowsRect() const;
    QRect rowRect(int row) const;
    QRect cellRect(int row, int column) const;
    QRect headerRect(int column) const;
    QRect footerRect(int column) const;

    BandedHit hitTest(const QPoint &point) const;
    // What the last mouse event hit.
    const BandedHit &lastHit() const { return m_lastHit; }
    // What now lies under the mouse.
    const BandedHit &hotHit() const { return m_hot; }

    int topRow() const;
    int wholeRowsShown() const;
    void setTopRow(int row);
    void setBottomRow(int row);
    void showRow(int row);
    void showColumn(int column);
    // One row up or down, a small step to a side.
    void scrollStep(Qt::Edge towards);

    const BandedLook &look() const { return m_look; }
    void updateRow(int row);
    void updateHeader();
    // Background, caption, marks and border of a header, for handlers that paint more around them.
    void drawHeader(const CellPaint &header) const;
    // Makes the column as wide as its header and the rows now seen need.
    void bestFit(int column);

    // Takes the same road as a key of the keyboard; keys by Windows code. False when nobody had a use for it.
    bool pressKey(int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier, const QString &text = QString());

    // What was typed to find a row; empty when no search is on.
    const QString &searchText() const { return m_searchText; }
    void clearSearch();

protected:
    // The rows must outlive the view, or be a part of it.
    BandedView(const RowSource &rows, QWidget *parent);

    const RowSource &rows() const { return m_rows; }
    // To be called after any change of the rows' number, order or heights. Cheap: the work is done once, later.
    void rowsChanged();

    // The last moment to change the rows before their places are worked out.
    virtual void prepareRows() { }
    // For what a view keeps beside its columns; later columns have already moved up.
    virtual void columnRemoved(int) { }

    virtual int focusedRow() const = 0;
    virtual int focusedColumn() const = 0;
    // The user goes to a cell; the view may refuse or go elsewhere. A column of -1 keeps the focused one.
    virtual void moveFocus(int row, int column) = 0;
    virtual bool isSelected(int row, int) const { return row == focusedRow(); }
    virtual int searchColumn() const { return focusedColumn(); }
    // The row from which keys go on.
    virtual int startOfKeys() const { return focusedRow(); }

    // Input that reached no handler's veto. Keys answer whether they were used.
    virtual bool useKey(QKeyEvent &event);
    // Any button on rows, indicators or empty space.
    virtual void pressRows(const BandedHit &hit, QMouseEvent &event);
    virtual void doubleClickRows(const BandedHit &) { }
    // The left button is held and moves; comes again while the view scrolls below a resting mouse.
    virtual void dragAcrossRows(const BandedHit &) { }
    virtual void clickHeader(int column, Qt::KeyboardModifiers modifiers);
    virtual void pressFilterButton(int) { }
    // A header is pulled out of its strip: may something at this place take it, instead of hiding the column?
    virtual bool takesHeader(int, const QPoint &) const { return false; }
    virtual void takeHeader(int, const QPoint &) { }

    // Finer parts of a cell than the cell.
    virtual HitPart partOfCell(const BandedHit &) const { return HitPart::Cell; }
    virtual void paintRow(QPainter &painter, int row, const QRect &rect);
    virtual void paintIndicator(QPainter &painter, int row, const QRect &rect);
    // A cell as the handler first sees it.
    virtual CellPaint cellToPaint(QPainter &painter, int row, int column, const QRect &rect) const;
    // What stands on a cell's background, unless the handler has painted it.
    virtual void paintContent(const CellPaint &cell) const;
    virtual int contentWidth(int row, int column) const;
    // Rows or columns stand elsewhere now, for widgets that lie over them.
    virtual void placesChanged() { }

    // Runs what may call handlers of the program; false when the view has not outlived it.
    template<typename Body>
    bool outlives(Body &&body)
    {
        const QPointer<BandedView> self(this);
        body();
        return isAlive(self);
    }
    // Calls a handler, if there is one; false when the view has not outlived it.
    template<typename Handler, typename... Arguments>
    bool tell(const Handler &handler, Arguments &&...arguments)
    {
        // A copy: the handler may be replaced while it runs, or end with the view.
        const Handler running = handler;
        return isAlive(this) && (!running || outlives([&] { running(std::forward<Arguments>(arguments)...); }));
    }
    // Runs a handler that a picture needs. After a failure the picture goes on without handlers.
    template<typename Body>
    void paintSafely(Body &&body) const
    {
        if (m_paintFailure)
            return;
        try {
            body();
        } catch (...) {
            paintingFailed(std::current_exception());
        }
    }
    // Lets a handler paint or change a cell; true when nothing is left to paint.
    bool isPaintedBy(const std::function<void(CellPaint &)> &handler, CellPaint &cell);

    bool event(QEvent *event) override;
    bool viewportEvent(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void changeEvent(QEvent *event) override;
    void timerEvent(QTimerEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    friend class HeaderMouse;

    // Brings places and scroll bars up to date; every question about places starts with it.
    void arrange() const;
    void arrangeOnce();
    void arrangeLater();
    void placeScrollBars();
    void arrangeColumns();
    int heightOf(int row) const;
    int neededHeaderHeight() const;
    void setScrollBars();
    void scrollRows(const std::function<void()> &move);
    void scrolled();
    QRect filterButtonRect(int column) const;
    HitPart partOfHeader(const BandedHit &hit) const;

    void refreshLook();
    void paintRows(QPainter &painter, const QRect &dirty);
    void paintHeaders(QPainter &painter);
    void paintFooters(QPainter &painter);
    void paintBandEdges(QPainter &painter, int top, int height);
    CellPaint headerToPaint(QPainter &painter, int column, const QRect &rect) const;
    int widthOfText(const QString &text) const;
    int headerContentWidth(int column) const;
    int glyphSize() const;
    void paintingFailed(const std::exception_ptr &failure) const;

    void runKey(int key, QKeyEvent &event);
    void goTo(int row, int column);
    bool search(const QString &text);
    int rowBeside(int rows) const;
    int columnBeside(int step) const;
    void setHot(const BandedHit &hit);
    void refreshHot();
    void showCursor(const BandedHit &hit);
    void showHint(const QPoint &point, const QPoint &globalPoint);
    void pressWith(QMouseEvent &event);
    void forgetButton();
    void startDrag(const BandedHit &from);
    bool asksDragOver(QDropEvent &event);
    // Scrolls on while the mouse rests near an edge of the rows.
    void keepScrolling(const QPoint &point, Qt::Orientations directions);
    void stopScrolling();

    const RowSource &m_rows;
    BandedColumns m_columns;
    BandedOptions m_options;
    BandedLook m_look;

    ColumnLayout m_columnLayout;
    RowScroller m_scroller;
    int m_headerHeight = 0;
    bool m_isArranged = false;
    bool m_setsScrollBars = false;
    QBasicTimer m_arrangeTimer;

    BandedHit m_lastHit;
    BandedHit m_hot;
    BandedHit m_toldHot; // to the handler
    std::optional<BandedHit> m_pressed; // by the left button, until it is released or something is dragged
    BandedHit m_dropTarget;
    HeaderMouse m_headerMouse;
    QBasicTimer m_scrollTimer;
    QPoint m_scrollPoint;
    Qt::Orientations m_scrollDirections;
    QString m_searchText;
    mutable std::exception_ptr m_paintFailure; // until it is told
    mutable bool m_paintingFails = false; // since the last picture that went well
};

} // namespace toolkit
