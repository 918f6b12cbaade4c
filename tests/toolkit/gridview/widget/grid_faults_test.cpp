/*
 * Puts the grid through a fixed round of mouse and keyboard work while one handler of the grid,
 * its data or its table throws or ends the grid. A table of places says where a handler can be
 * installed, and both tests run once for each place. Events are handled after each step, and the
 * round stops as soon as the grid is no longer alive. Reported exceptions are only counted; at the
 * end the grid must either take an ordinary edit or be gone.
 */
#include "grid_view_fixture.h"
#include "toolkit/core/call_handler.h"
#include "toolkit/core/liveness.h"
#include "toolkit/core/silent_abort.h"
#include "toolkit/gridview/filter_list.h"

#include <QLineEdit>
#include <stdexcept>

using namespace toolkit;

// Whatever the program's handlers do inside an event, the grid neither crashes nor stays locked.

namespace {

using Act = std::function<void()>;

struct Moment
{
    const char *name;
    // Gets the grid and the table as arguments, so one entry also serves a grid that is created
    // later in a test.
    std::function<void(GridView &, LocalTable &, const Act &)> install;
};

// A handler of any signature that does nothing else.
template<typename... Arguments>
void set(std::function<void(Arguments...)> &handler, const Act &act)
{
    // The act is copied into the handler and outlives the call. Arguments such as allow are left
    // as they came, so apart from the act the grid goes on as usual.
    handler = [act](Arguments...) { act(); };
}

// The place is used twice, as text for messages and as code inside the lambda, so entries have to
// use the names grid and table. An entry uses only one of them, hence the attributes.
#define MOMENT(place)                                                                                                  \
    Moment                                                                                                             \
    {                                                                                                                  \
#place,                                                                                                        \
            []([[maybe_unused]] GridView & grid, [[maybe_unused]] LocalTable & table,                                  \
                const Act &act) { set(place, act); }                                                                   \
    }

// A new entry is tested without further changes, but work() has to reach its handler, or the count
// of calls stays 0 and the test fails.
const Moment moments[] = {
    MOMENT(grid.gridHandlers.editing),
    MOMENT(grid.gridHandlers.openEditor),
    MOMENT(grid.gridHandlers.openText),
    MOMENT(grid.gridHandlers.editorKeyDown),
    MOMENT(grid.gridHandlers.edited),
    MOMENT(grid.gridHandlers.validate),
    MOMENT(grid.gridHandlers.selectionChanged),
    MOMENT(grid.gridHandlers.entered),
    MOMENT(grid.gridHandlers.left),
    MOMENT(grid.handlers.mouseDown),
    MOMENT(grid.handlers.click),
    MOMENT(grid.handlers.doubleClick),
    MOMENT(grid.handlers.headerClick),
    MOMENT(grid.handlers.keyDown),
    MOMENT(grid.handlers.hotCellChanged),
    MOMENT(grid.data().events.rowFocusing),
    MOMENT(grid.data().events.rowFocused),
    MOMENT(grid.data().events.itemFocused),
    MOMENT(grid.data().events.groupingChanged),
    MOMENT(grid.data().events.filterChanged),
    MOMENT(table.events.beforeInsert),
    MOMENT(table.events.afterInsert),
    MOMENT(table.events.beforePost),
    MOMENT(table.events.afterPost),
    MOMENT(table.events.beforeCancel),
    MOMENT(table.events.afterCancel),
    MOMENT(table.events.beforeDelete),
    MOMENT(table.events.afterDelete),
};

class GridFaultsTest : public GridViewTest, public testing::WithParamInterface<int>
{
protected:
    GridFaultsTest()
    {
        GridOptions &options = grid->changeGridOptions();
        options.edits = options.appends = options.inserts = options.deletes = options.groupByBox = true;
        other.move(0, 280);
        show();
        // The focus starts outside the grid, so that the first step of work() really enters it.
        other.setFocus();
        setExceptionHandler([this](const std::exception &) { ++reported; });
    }
    // The handler refers to this object and must not stay installed after it.
    ~GridFaultsTest() override { setExceptionHandler(nullptr); }

    // A user at work, as long as there is a grid.
    void work()
    {
        // The order matters, as steps build on each other: typing opens a cell, Tab and Down leave
        // it, and the pairs of Escape close first the cell and then the record. Calls made
        // directly on the data go through callHandler(), since an exception from a handler could
        // otherwise leave the step and end the test.
        const std::function<void()> steps[] = {
            [&] { grid->setFocus(); },
            [&] { mouse(QEvent::MouseMove, grid->cellRect(2, City).center(), Qt::NoButton); },
            [&] { click(1, Customer); },
            [&] { mouse(QEvent::MouseButtonDblClick, grid->cellRect(1, Customer).center(), Qt::LeftButton); },
            [&] { type(QStringLiteral("ab")); },
            [&] { press(Qt::Key_Tab); },
            [&] { press(Qt::Key_Down); },
            [&] { type(QStringLiteral("1")); },
            [&] { press(Qt::Key_Escape); },
            [&] { press(Qt::Key_Escape); },
            [&] { click(0, Paid); },
            [&] { press(Qt::Key_Down, Qt::ShiftModifier); },
            [&] { clickHeader(Customer); },
            [&] { press(Qt::Key_Insert); },
            [&] { type(QStringLiteral("x")); },
            [&] { press(Qt::Key_Escape); },
            [&] { press(Qt::Key_Escape); },
            [&] { press(Qt::Key_Delete); },
            [&] { callHandler([&] { grid->data().groupBy(City, 0); }); },
            [&] { press(Qt::Key_Right); },
            [&] { callHandler([&] { grid->data().clearGrouping(); }); },
            [&] { chooseInFilterList(); },
            [&] { callHandler([&] { grid->data().setFilter({}); }); },
            [&] { other.setFocus(); },
        };
        for (const auto &step : steps) {
            // Asked before each step, because a handler may have ended the grid in the step before
            // or in the events after it.
            if (!isAlive(grid))
                return;
            step();
            QApplication::processEvents();
        }
    }

    void mouse(QEvent::Type type, const QPoint &point, Qt::MouseButton button)
    {
        QMouseEvent event(type, point, grid->viewport()->mapToGlobal(point), button, button, {});
        QApplication::sendEvent(grid->viewport(), &event);
    }

    void chooseInFilterList()
    {
        grid->filterUi().openList(City);
        QKeyEvent choose(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        // Return goes straight to the list's own input line, so the choice does not depend on
        // which window has the focus.
        QApplication::sendEvent(grid->findChild<FilterList *>()->findChild<QLineEdit *>(), &choose);
        window.activateWindow(); // off-screen, a popup takes that along
    }

    int reported = 0;
    QLineEdit other{&window};
};

} // namespace

TEST_P(GridFaultsTest, LeaveAGridThatWorks)
{
    int calls = 0;
    moments[GetParam()].install(*grid, table, [&] {
        // The first call throws the ordinary exception and the second the silent one, in turn. A
        // handler that is called just once thus still raises the count of reports.
        if (++calls % 2)
            throw std::runtime_error("handler");
        throw SilentAbort();
    });
    work();
    // Shows that the round reached this handler at all; without it a place that is never called
    // would pass.
    EXPECT_GT(calls, 0) << moments[GetParam()].name;
    EXPECT_GT(reported, 0);

    // The handlers refer to calls, which ends with this function, and the grid now has to work
    // without disturbance.
    grid->handlers = {};
    grid->gridHandlers = {};
    grid->data().events = {};
    table.events = {};
    grid->setFocus();
    // An edit may have been left open by the last exception; one Escape is for its cell and one
    // for its record.
    press(Qt::Key_Escape);
    press(Qt::Key_Escape);
    click(0, City);
    ASSERT_EQ(grid->data().focusedRow(), 0) << moments[GetParam()].name;
    type(QStringLiteral("Bari"));
    press(Qt::Key_Down);
    EXPECT_TRUE(shown(City).contains(QLatin1String("Bari"))) << moments[GetParam()].name;
    // The edit is posted and no new record has begun, so nothing has stayed halfway.
    EXPECT_EQ(table.state(), LocalTable::State::Browse);
}

TEST_P(GridFaultsTest, MayBeTheEndOfTheGrid)
{
    for (bool atOnce : {false, true}) {
        // The first round ended the grid of the fixture. The table is still there, but options,
        // columns and the box editor belonged to the grid and have to be set again.
        if (!grid) {
            grid = new GridView(&window);
            grid->resize(window.size());
            grid->data().setTable(&table);
            grid->createColumns();
            grid->changeGridOptions().edits = true;
            grid->changeGridOptions().inserts = grid->changeGridOptions().deletes = true;
            grid->setEditor(Paid, std::make_unique<CheckBoxCellEditor>());
            grid->show();
        }
        moments[GetParam()].install(*grid, table, [&] {
            // The handler can be called again after it has ended the grid, and must not end it
            // twice.
            if (!isAlive(grid))
                return;
            if (atOnce) {
                // The grid goes while its own handler is still running, so the code that called
                // the handler returns into an object that no longer exists and has to notice.
                delete grid;
            } else {
                grid->hide();
                // The gentler way: the grid is hidden now and destroyed only later.
                retire(grid);
            }
        });
        work();
        // Handling events in work() does not carry out deferred deletions, so they are sent here
        // before the pointer is checked.
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        EXPECT_FALSE(grid) << moments[GetParam()].name;
        // The table outlives the grid, and its handler refers to atOnce of this round.
        table.events = {};
    }
}

// The numbers are indexes into moments; the end of the range is not included.
INSTANTIATE_TEST_SUITE_P(Moments, GridFaultsTest, testing::Range(0, int(std::size(moments))));
