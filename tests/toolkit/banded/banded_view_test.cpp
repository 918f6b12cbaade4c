/*
 * Drives a ListView with made-up mouse, wheel, key, drop and help events and checks where rows and
 * columns stand and what the handlers hear. Mouse and wheel events go to the viewport, whose
 * coordinates all the rectangles use, while most keys go to the view itself. Many tests log
 * handler calls in a list named told and compare it as one string, so that a missing, extra or
 * misplaced call shows at once. Unless a test says otherwise, the view has 100 rows and five
 * columns, each 100 pixels wide.
 */
#include "list_view.h"
#include "tests/support/pictures.h"

#include <QDropEvent>
#include <QHelpEvent>
#include <QMimeData>
#include <QScrollBar>
#include <QShortcut>
#include <QTest>
#include <QToolTip>
#include <QWheelEvent>
#include <gtest/gtest.h>

using namespace toolkit;

namespace {

// Qt counts wheel angles in eighths of a degree, hence the factor 8: 15 degrees become 120, one
// notch of a common wheel. Touchpads send pixels instead, which a test gives as the last argument.
// The event is handled before this returns.
void turnWheel(BandedView &view, const QPoint &degrees, const QPoint &pixels = {})
{
    const QPointF point = view.rowsRect().center();
    QWheelEvent event(point, view.viewport()->mapToGlobal(point), pixels, degrees * 8, Qt::NoButton, Qt::NoModifier,
        Qt::NoScrollPhase, false);
    QApplication::sendEvent(view.viewport(), &event);
}

// Stops halfway, so that the view gets one move while the pull is under way and another at its
// end, as from a real hand.
void dragMouse(BandedView &view, const QPoint &from, const QPoint &to)
{
    QTest::mousePress(view.viewport(), Qt::LeftButton, {}, from);
    QTest::mouseMove(view.viewport(), (from + to) / 2);
    QTest::mouseMove(view.viewport(), to);
    QTest::mouseRelease(view.viewport(), Qt::LeftButton, {}, to);
}

// QRect::right() is the last pixel inside, so the point lies one past it: a header from 0 to 99
// gives 100. A press there must still size this column, although the pixel may belong to the next
// one.
QPoint edgeOf(const ListView &view, int column)
{
    const QRect header = view.headerRect(column);
    return QPoint(header.right() + 1, header.center().y());
}

// Writes the columns in the order in which they stand, each followed by a sign for its band: "0<3
// 1 2 4>" has column 0 fixed at the left, 4 fixed at the right and 3, 1, 2 between them. Hidden
// columns are missing from it.
QString shownColumns(const ListView &view)
{
    QString text;
    for (const ColumnLayout::Place &place : view.columnLayout().places())
        text += QString::number(place.column)
            + (place.band == Band::Left         ? "<"
                    : place.band == Band::Right ? ">"
                                                : " ");
    return text.trimmed();
}

TEST(BandedView, ScrollsAMillionRowsWithoutLookingAtThem)
{
    ListView view;
    int asked = 0;
    // Counts each question for a height. Every third row has height 0 and takes no space; the
    // others are 10 to 49 pixels high, so no position can be had by multiplying.
    view.source.height = [&](int row) {
        ++asked;
        return row % 3 == 0 ? 0 : 10 + row % 40;
    };
    view.setCount(1000000);
    view.show();
    QCoreApplication::processEvents();
    view.verticalScrollBar()->setValue(view.verticalScrollBar()->maximum() / 2);
    // Half the bar's range has to lead to about half of the rows, though their heights differ.
    EXPECT_NEAR(view.topRow(), 500000, 20);
    turnWheel(view, {0, -15});
    view.verticalScrollBar()->setValue(view.verticalScrollBar()->maximum());
    // Row 999999 divides by 3 and so has no height; 999998, which is 48 pixels high, is the last
    // one to be seen.
    EXPECT_EQ(view.rowRect(999998).bottom(), view.rowsRect().bottom()) << "the last row does not end at the edge";
    // Paints the view, so that the rows asked for while painting count towards the limit below.
    view.viewport()->grab();
    view.showRow(1);
    EXPECT_EQ(view.rowRect(1).top(), view.rowsRect().top());
    // Jumps, wheel, painting and showRow together may look at less than a fiftieth of the rows.
    EXPECT_LT(asked, 20000);
}

TEST(BandedView, RowsMayGoWhileItScrolls)
{
    ListView view;
    view.show();
    view.setTopRow(70);
    view.verticalScrollBar()->triggerAction(QScrollBar::SliderSingleStepAdd);
    EXPECT_EQ(view.topRow(), 71);
    // The top row was 71 and is now gone. ListRows fails the test if the view asks for the height
    // of a row past the count, so the view has to pull its position back before it measures
    // anything.
    view.setCount(40);
    view.verticalScrollBar()->setValue(view.verticalScrollBar()->value() - 1);
    EXPECT_EQ(view.rowRect(39).bottom(), view.rowsRect().bottom());
    // The same count again must not leave bar and rows apart: moving the bar to 0 has to bring row
    // 0 to the top.
    view.setCount(40);
    view.verticalScrollBar()->setValue(0);
    EXPECT_EQ(view.topRow(), 0) << "the bar was moved, the rows were not";
    view.setCount(0);
    // With no rows left, turning the wheel must do no harm and the middle of the view belongs to
    // no cell.
    turnWheel(view, {0, -15});
    EXPECT_EQ(view.hitTest(view.rowsRect().center()).part, HitPart::Nothing);
}

TEST(BandedView, WheelMovesByPixelsInBothDirections)
{
    // Nine columns are 900 pixels wide in a view of 400, so there is room to scroll sideways.
    ListView view(9);
    view.show();
    // Pixels are taken as they are: the rows go up by 5 and the columns left by 7, which leaves
    // the first row partly cut off.
    turnWheel(view, {}, {-7, -5});
    EXPECT_EQ(view.rowRect(0).top(), view.rowsRect().top() - 5);
    EXPECT_EQ(view.cellRect(1, 0).left(), -7);
    // One notch back is more than the 5 pixels that are left, so the view has to stop at the very
    // top.
    turnWheel(view, {0, 15});
    EXPECT_EQ(view.rowRect(0).top(), view.rowsRect().top());
    EXPECT_EQ(view.verticalScrollBar()->value(), 0);
}

// Every point of the viewport belongs to exactly the cell whose rectangle holds it.
TEST(BandedView, PointsAndPlacesAgree)
{
    // Six of the seven columns are visible, 600 pixels in all. At 70 not even the two fixed
    // columns fit, at 250 and 420 the middle ones have to scroll, and at 900 there is space left
    // over.
    for (int width : {70, 250, 420, 900}) {
        ListView view(7);
        view.resize(width, 200);
        view.changeOptions().footer = true;
        view.changeOptions().indicatorWidth = 12;
        view.columns().change(1).band = Band::Left;
        view.columns().change(5).band = Band::Right;
        view.columns().change(3).visible = false;
        // The scroll bar cuts 1000 down to its maximum, so this is the far right end at each
        // width.
        for (int scrolled : {0, 35, 1000}) {
            view.columnLayout();
            view.horizontalScrollBar()->setValue(scrolled);
            for (int y = 1; y < view.viewport()->height(); y += 7) {
                for (int x = 1; x < view.viewport()->width(); x += 5) {
                    SCOPED_TRACE(testing::Message() << width << " wide, by " << scrolled << ", at " << x << "," << y);
                    const BandedHit hit = view.hitTest({x, y});
                    // Turns the hit back into a rectangle by the opposite way, from row and column
                    // to place. Parts without a rectangle of their own get the single pixel, which
                    // passes this check; the next one covers the indicator and the corner.
                    const QRect place = hit.part == HitPart::Cell ? view.cellRect(hit.row, hit.column)
                        : hit.part == HitPart::Header             ? view.headerRect(hit.column)
                        : hit.part == HitPart::Footer             ? view.footerRect(hit.column)
                                                                  : QRect(x, y, 1, 1);
                    ASSERT_TRUE(place.contains(x, y));
                    // The indicator and the corner above it take the first 12 pixels from the top
                    // down to the last row. Beside the footer these pixels belong to neither.
                    ASSERT_EQ(hit.part == HitPart::Indicator || hit.part == HitPart::Corner,
                        x < 12 && y <= view.rowsRect().bottom());
                }
            }
        }
    }
}

TEST(BandedView, FilterButtonStandsAtTheEndOfItsHeader)
{
    for (int columnCount : {1, 3}) { // one alone fills the view
        ListView view(columnCount);
        view.columns().change(0).filterable = true;
        const QRect header = view.headerRect(0);
        for (int x = header.left(); x <= header.right(); ++x) {
            const bool isOnButton = view.hitTest({x, 5}).part == HitPart::FilterButton;
            const int fromEnd = header.right() - x;
            // The button ends 3 pixels before the end of the header: with a last pixel at 99, it
            // reaches up to 96 and starts FilterButtonWidth - 1 pixels before that. Every pixel of
            // the header is tried, so both edges are fixed.
            ASSERT_EQ(isOnButton, fromEnd >= 3 && fromEnd < 3 + BandedLook::FilterButtonWidth) << x;
        }
    }
}

TEST(BandedView, ColumnsAreSizedMovedAndHiddenByMouse)
{
    ListView view;
    // Wide enough for all five columns, so that nothing scrolls while headers are dragged.
    view.resize(700, 300);
    view.changeOptions().hidesColumns = true;
    view.columns().change(0).band = Band::Left;
    view.columns().change(4).band = Band::Right;
    QStringList told;
    view.handlers.columnMoved = [&](int column) { told << QStringLiteral("moved %1").arg(column); };
    view.handlers.columnSized = [&](int column) { told << QStringLiteral("sized %1").arg(column); };
    view.handlers.headerClick = [&](int column) { told << QStringLiteral("click %1").arg(column); };
    view.show();
    // Far enough down to leave the header, which means hiding the column.
    const QPoint below(0, 120);

    dragMouse(view, edgeOf(view, 1), edgeOf(view, 1) + QPoint(33, 0));
    EXPECT_EQ(view.columns()[1].width, 133);
    // Pulling far past the column's own left edge stops at its minimum width.
    dragMouse(view, edgeOf(view, 1), edgeOf(view, 1) - QPoint(500, 0));
    EXPECT_EQ(view.columns()[1].width, view.columns()[1].minimumWidth);

    // The half of the header under the mouse decides: 8 pixels left of the middle of 1 puts column
    // 3 before it, and further down 20 pixels right of the middle of 2 puts it after.
    dragMouse(view, view.headerRect(3).center(), view.headerRect(1).center() - QPoint(8, 0));
    EXPECT_EQ(shownColumns(view).toStdString(), "0<3 1 2 4>");
    dragMouse(view, view.headerRect(3).center(), view.headerRect(2).center() + QPoint(20, 0));
    EXPECT_EQ(shownColumns(view).toStdString(), "0<1 2 3 4>");
    // Dropping on a header of a fixed band moves the column into that band, here behind column 0.
    dragMouse(view, view.headerRect(2).center(), view.headerRect(0).center() + QPoint(20, 0));
    EXPECT_EQ(shownColumns(view).toStdString(), "0<2<1 3 4>") << "not taken into the fixed band";
    dragMouse(view, view.headerRect(3).center(), view.headerRect(3).center() + below);
    EXPECT_EQ(shownColumns(view).toStdString(), "0<2<1 4>");
    QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, view.headerRect(4).center());

    // Escape brings back what a drag has changed so far.
    QTest::mousePress(view.viewport(), Qt::LeftButton, {}, edgeOf(view, 0));
    QTest::mouseMove(view.viewport(), edgeOf(view, 0) + QPoint(50, 0));
    EXPECT_EQ(view.columns()[0].width, 150);
    QTest::keyClick(&view, Qt::Key_Escape);
    EXPECT_EQ(view.columns()[0].width, 100);
    // The release after Escape must not count as the end of a sizing; the list below has no "sized
    // 0".
    QTest::mouseRelease(view.viewport(), Qt::LeftButton, {}, edgeOf(view, 0));

    // Column 1 is still at its minimum width from the drag above, so a double click on its edge
    // has to widen it.
    QTest::mouseDClick(view.viewport(), Qt::LeftButton, {}, edgeOf(view, 1));
    EXPECT_GT(view.columns()[1].width, 80) << "not fitted to its texts";
    // Hiding column 3 is told as a move too, and the one plain click on a header as a click; the
    // drags add no clicks.
    EXPECT_EQ(told.join(QStringLiteral(", ")).toStdString(),
        "sized 1, sized 1, moved 3, moved 3, moved 2, moved 3, click 4, sized 1");
}

TEST(BandedView, ColumnsOfADockedRightBandGrowToTheLeft)
{
    ListView view;
    view.columns().change(4).band = Band::Right;
    view.show();
    // This is the first pixel of the header itself. A column docked at the right keeps its right
    // edge, so its left edge is the one to pull: 30 pixels to the left make 100 into 130.
    const QPoint edge = view.headerRect(4).topLeft() + QPoint(0, 5);
    dragMouse(view, edge, edge - QPoint(30, 0));
    EXPECT_EQ(view.columns()[4].width, 130);
    EXPECT_EQ(view.headerRect(4).right(), view.viewport()->width() - 1);
}

TEST(BandedView, KeysMoveTheFocusUnlessAHandlerTakesThem)
{
    ListView view;
    view.show();
    // A page is one row less than fits, so that one row stays in sight as a landmark: with 10
    // whole rows, Page Down goes from row 1 to row 10 and Up then to 9, which is page.
    const int page = view.wholeRowsShown() - 1;
    const struct
    {
        Qt::Key key;
        int row;
        int column;
    } cases[] = {{Qt::Key_Down, 0, 0}, {Qt::Key_Down, 1, 0}, {Qt::Key_Right, 1, 1}, {Qt::Key_PageDown, 1 + page, 1},
        {Qt::Key_Up, page, 1}, {Qt::Key_End, 99, 1}, {Qt::Key_Down, 99, 1}, {Qt::Key_PageUp, 99 - page, 1},
        {Qt::Key_Left, 99 - page, 0}, {Qt::Key_Home, 0, 0}, {Qt::Key_Left, 0, 0}, {Qt::Key_Up, 0, 0}};
    // The steps build on each other, starting from no focused row (-1). Down, Left and Up at the
    // edges of the table must stay where they are.
    for (const auto &step : cases) {
        QTest::keyClick(&view, step.key);
        EXPECT_EQ(view.row, step.row) << step.key;
        EXPECT_EQ(view.column, step.column) << step.key;
        EXPECT_FALSE(view.cellRect(view.row, view.column).isEmpty()) << "focus out of sight";
    }

    QList<int> released;
    // The handler gets the key by reference and may change it: 0 means that it is used up, any
    // other code goes on in its place. Here 252 becomes 34, Page Down, and 40, the Down key, is
    // swallowed.
    view.handlers.keyDown = [](int &key, Qt::KeyboardModifiers) { key = key == 252 ? 34 : key == 40 ? 0 : key; };
    view.handlers.keyUp = [&](int key, Qt::KeyboardModifiers) { released << key; };
    QTest::keyClick(&view, Qt::Key_Down);
    EXPECT_EQ(view.row, 0) << "a key went on that the handler had used up";
    view.pressKey(252);
    EXPECT_EQ(view.row, page) << "the key was not replaced";
    QTest::keyClick(&view, Qt::Key_W, Qt::AltModifier);
    // The release of Down is told although its press was used up. pressKey adds no release, and
    // the Alt key, 18, comes up after its letter, 87.
    EXPECT_EQ(released, (QList<int>{40, 87, 18}));
}

TEST(BandedView, AltWithALetterReachesTheViewAndNoMenu)
{
    QWidget window;
    ListView *view = new ListView;
    // The window owns the view from here on and deletes it.
    view->setParent(&window);
    int menus = 0;
    // Declared after the window, so it is destroyed first and the window does not try to delete it
    // as its child.
    QShortcut menu(QKeySequence(Qt::ALT | Qt::Key_W), &window, [&] { ++menus; });
    QList<int> released;
    view->handlers.keyUp = [&](int key, Qt::KeyboardModifiers) { released << key; };
    window.show();
    window.activateWindow();
    view->setFocus();
    // Goes to the window rather than to the view, so the key has to get past the shortcut and find
    // its way by the focus, which is why the window is activated and the view focused first.
    QTest::keyClick(window.windowHandle(), Qt::Key_W, Qt::AltModifier);
    EXPECT_EQ(menus, 0);
    EXPECT_TRUE(released.contains(87));
}

TEST(BandedView, TypingFindsTheRowThatBeginsSo)
{
    ListView view;
    view.changeOptions().searches = true;
    view.show();
    // Case does not matter. The texts begin with "row 4" at row 4 and, with one more digit, "row
    // 42" at row 42.
    QTest::keyClicks(&view, QStringLiteral("ROW 4"));
    EXPECT_EQ(view.row, 4);
    QTest::keyClicks(&view, QStringLiteral("2"));
    EXPECT_EQ(view.row, 42);
    // No row begins with "row 42x", so the letter is dropped and both the row and the search text
    // stay.
    QTest::keyClicks(&view, QStringLiteral("x"));
    EXPECT_EQ(view.row, 42);
    EXPECT_EQ(view.searchText().toStdString(), "ROW 42");
    QTest::keyClick(&view, Qt::Key_Down);
    EXPECT_EQ(view.searchText().toStdString(), "") << "going on does not end the search";
    // Down has moved the focus to 43. Its own text begins with "r", so the new search finds it
    // without moving on.
    QTest::keyClicks(&view, QStringLiteral("r"));
    EXPECT_EQ(view.row, 43) << "a new search starts at the focused row";
}

TEST(BandedView, MouseEventsComeInOrderAndKnowTheirCell)
{
    ListView view;
    QStringList told;
    // The number after "at" is the focused row at the moment of the call, which shows whether the
    // handler ran before or after the focus moved.
    const auto tell = [&](const char *what, const BandedHit &hit) {
        told << QStringLiteral("%1 %2/%3 at %4").arg(QLatin1String(what)).arg(hit.row).arg(hit.column).arg(view.row);
    };
    view.handlers.mouseDown = [&](const BandedHit &hit, Qt::MouseButton, Qt::KeyboardModifiers) { tell("down", hit); };
    view.handlers.click = [&](const BandedHit &hit, Qt::KeyboardModifiers) { tell("click", hit); };
    view.handlers.doubleClick = [&](const BandedHit &hit, Qt::KeyboardModifiers) { tell("double", hit); };
    view.show();
    QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, view.cellRect(2, 1).center());
    QTest::mouseDClick(view.viewport(), Qt::LeftButton, {}, view.cellRect(3, 1).center());
    // The mouse-down handler runs while the old row still has the focus; click and double click
    // run once the new one has it.
    EXPECT_EQ(told.join(QStringLiteral(", ")).toStdString(),
        "down 2/1 at -1, click 2/1 at 2, down 3/1 at 2, double 3/1 at 3");
    told.clear();
    dragMouse(view, view.cellRect(1, 0).center(), view.cellRect(4, 0).center());
    EXPECT_EQ(told.join(QStringLiteral(", ")).toStdString(), "down 1/0 at 3") << "a click after a drag";
}

TEST(BandedView, TakesDropsAndFilesWhereItsHandlersWantThem)
{
    ListView view;
    view.setCount(3);
    view.show();
    QStringList told;
    // Refuses row 1 alone; empty space has row -1 and is accepted.
    view.handlers.dragOver = [](const BandedHit &hit, const QDropEvent &, bool &accept) { accept = hit.row != 1; };
    view.handlers.drop = [&](const BandedHit &hit, const QDropEvent &event) {
        told << QStringLiteral("%1 on %2").arg(event.mimeData()->text()).arg(hit.row);
    };
    view.handlers.filesDropped = [&](const BandedHit &hit, const QStringList &paths) {
        told << QStringLiteral("%1 on %2").arg(paths.join(QLatin1Char('|'))).arg(hit.row);
    };
    const auto drop = [&](const QPoint &point, const QMimeData &data) {
        QDragEnterEvent enter(point, Qt::CopyAction, &data, Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(view.viewport(), &enter);
        // As in a real drag, a refused entry is not followed by a drop.
        if (!enter.isAccepted())
            return false;
        QDropEvent event(point, Qt::CopyAction, &data, Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(view.viewport(), &event);
        return true;
    };
    QMimeData text;
    text.setText(QStringLiteral("text"));
    QMimeData files;
    // Data with local files goes to filesDropped as plain paths and does not reach the drop
    // handler as well.
    files.setUrls({QUrl::fromLocalFile(QStringLiteral("/a b")), QUrl::fromLocalFile(QStringLiteral("/c"))});
    EXPECT_TRUE(drop(view.cellRect(0, 0).center(), text));
    EXPECT_FALSE(drop(view.cellRect(1, 0).center(), text));
    EXPECT_TRUE(drop(view.rowsRect().bottomLeft(), text)) << "empty space takes drops too";
    EXPECT_TRUE(drop(view.cellRect(2, 0).center(), files));
    EXPECT_EQ(told.join(QStringLiteral(", ")).toStdString(), "text on 0, text on -1, /a b|/c on 2");
}

TEST(BandedView, PulledRowsAskWhatTheyCarry)
{
    ListView view;
    view.changeOptions().dragsRows = true;
    view.show();
    QStringList told;
    view.handlers.startDrag = [&](const BandedHit &from, QMimeData &) {
        told << QStringLiteral("drag %1").arg(from.row);
    };
    view.handlers.click = [&](const BandedHit &hit, Qt::KeyboardModifiers) {
        told << QStringLiteral("click %1").arg(hit.row);
    };
    // The handler hears the row where the pull began, 2, not the one where it ended, and no click
    // follows.
    dragMouse(view, view.cellRect(2, 0).center(), view.cellRect(4, 0).center());
    // A pull of 2 pixels is too short for a drag and still counts as a click.
    dragMouse(view, view.cellRect(3, 0).center(), view.cellRect(3, 0).center() + QPoint(2, 0));
    EXPECT_EQ(told.join(QStringLiteral(", ")).toStdString(), "drag 2, click 3");
}

TEST(BandedView, HintsShowWhatIsCutOff)
{
    ListView view;
    view.resize(700, 300);
    view.columns().change(1).width = 300;
    view.columns().change(2).caption = QStringLiteral("A caption that is too long");
    view.show();
    QString cutOff;
    view.handlers.hint = [&](const BandedHit &, QString &text) {
        // Takes the text that the view offers, empty if nothing is cut off, and puts another in
        // its place, which the tooltip then has to show.
        cutOff = std::exchange(text, QStringLiteral("own text"));
    };
    const auto hintAt = [&](const QPoint &point) {
        QHelpEvent event(QEvent::ToolTip, point, view.viewport()->mapToGlobal(point));
        QApplication::sendEvent(view.viewport(), &event);
        return cutOff.toStdString();
    };
    EXPECT_EQ(hintAt(view.cellRect(3, 0).center()), "row 3 column 0");
    // Column 1 is 300 wide, so its text fits. The empty answer also shows that the handler is
    // called when nothing is cut off; otherwise the text from the check before would still stand
    // here.
    EXPECT_EQ(hintAt(view.cellRect(3, 1).center()), "");
    EXPECT_EQ(hintAt(view.headerRect(0).center()), "");
    EXPECT_EQ(hintAt(view.headerRect(2).center()), "A caption that is too long");
    EXPECT_EQ(QToolTip::text().toStdString(), "own text");
}

TEST(BandedView, PlacesAreRightBeforeItIsShown)
{
    ListView view;
    view.resize(333, 222);
    view.changeOptions().footer = true;
    view.showRow(50);
    view.showColumn(4);
    const auto places = [&] {
        return QList<QRect>{view.rowsRect(), view.rowRect(50), view.cellRect(49, 4), view.footerRect(3)};
    };
    // Taken before the first show, when no layout or paint event has come yet; showing the view
    // must not shift any of these places.
    const QList<QRect> hidden = places();
    view.show();
    QCoreApplication::processEvents();
    EXPECT_EQ(places(), hidden);
    // showRow scrolls just far enough, so a row that was below the edge ends at the edge.
    EXPECT_EQ(view.rowRect(50).bottom(), view.rowsRect().bottom());
}

TEST(BandedView, PicturesOfAMovedHeader)
{
    ListView view;
    view.resize(500, 200);
    view.changeOptions().hidesColumns = true;
    view.show();
    const QPoint start = view.headerRect(1).center();
    QTest::mousePress(view.viewport(), Qt::LeftButton, {}, start);
    QTest::mouseMove(view.viewport(), start + QPoint(10, 0));
    // Six pixels down is still within the header, so this picture shows a move. The next point, 70
    // down, is outside and shows the column about to be hidden. Nothing is checked here; the
    // button stays down, so both pictures are taken in the middle of the drag.
    QTest::mouseMove(view.viewport(), start + QPoint(170, 6));
    savePictureOf(view, QStringLiteral("banded_move"));
    QTest::mouseMove(view.viewport(), start + QPoint(120, 70));
    savePictureOf(view, QStringLiteral("banded_hide"));
}

} // namespace
