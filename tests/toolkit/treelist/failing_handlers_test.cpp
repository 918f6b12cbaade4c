/*
 * Runs a fixed series of user actions on a tree view once for each pair of handler and deed, where
 * the deed is what the handler does when called: throw, abort, retire the view or delete it. An
 * entry in the event table knows how to install a deed in one handler, useEverything() then plays
 * the actions, and the test checks that the handler ran and that the view is gone or still works.
 * Views are held by QPointer, which turns null as soon as the view is destroyed.
 */
#include "sample_tree.h"
#include "toolkit/core/call_handler.h"
#include "toolkit/core/error.h"

#include <QDropEvent>
#include <QMimeData>
#include <QTest>
#include <gtest/gtest.h>

using namespace toolkit;

// Handlers that throw, or end the view, in the middle of whatever the user does.

namespace {

// Throw must be reported to the exception handler, while Abort must end the action silently.
// Retire goes through retire(), and Delete destroys the view at once, inside the handler.
enum class Deed { Throw, Abort, Retire, Delete };
constexpr Deed AllDeeds[] = {Deed::Throw, Deed::Abort, Deed::Retire, Deed::Delete};

struct Event
{
    const char *name;
    // Hides the differing handler signatures behind one type, so that they fit in one table.
    std::function<void(TreeListView &, std::function<void()> deed)> install;
    bool mayDelete = true; // only where no picture or drag of Qt's is under way
};

// The class in the member pointer chooses between the two overloads. This one takes handlers
// without a result.
template<typename... Arguments>
Event event(const char *name, std::function<void(Arguments...)> BandedHandlers::*handler, bool mayDelete = true)
{
    return {name,
        [handler](TreeListView &tree, const std::function<void()> &deed) {
            tree.handlers.*handler = [deed](Arguments...) { deed(); };
        },
        mayDelete};
}

template<typename Result, typename... Arguments>
Event event(const char *name, std::function<Result(Arguments...)> TreeHandlers::*handler, bool mayDelete = true)
{
    return {name,
        [handler](TreeListView &tree, const std::function<void()> &deed) {
            tree.nodeHandlers.*handler = [deed](Arguments...) {
                deed();
                // Gives false, zero or an empty value, and is also valid when Result is void. It
                // touches nothing of the view, which may be gone after the deed.
                return Result();
            };
        },
        mayDelete};
}

const Event AllEvents[] = {
    event("paintCell", &BandedHandlers::paintCell, false),
    event("paintHeader", &BandedHandlers::paintHeader, false),
    event("paintFooter", &BandedHandlers::paintFooter, false),
    event("afterPaint", &BandedHandlers::afterPaint, false),
    event("mouseDown", &BandedHandlers::mouseDown),
    event("click", &BandedHandlers::click),
    event("doubleClick", &BandedHandlers::doubleClick),
    event("headerClick", &BandedHandlers::headerClick),
    event("hotCellChanged", &BandedHandlers::hotCellChanged),
    event("keyDown", &BandedHandlers::keyDown),
    event("keyUp", &BandedHandlers::keyUp),
    event("columnMoved", &BandedHandlers::columnMoved),
    event("columnSized", &BandedHandlers::columnSized),
    event("dragOver", &BandedHandlers::dragOver, false),
    event("drop", &BandedHandlers::drop, false),
    event("expanding", &TreeHandlers::expanding),
    event("expanded", &TreeHandlers::expanded),
    event("collapsing", &TreeHandlers::collapsing),
    event("collapsed", &TreeHandlers::collapsed),
    event("canFocus", &TreeHandlers::canFocus),
    event("focusedNodeChanged", &TreeHandlers::focusedNodeChanged),
    event("compareNodes", &TreeHandlers::compareNodes, false),
    event("nodeHeight", &TreeHandlers::nodeHeight, false),
    event("displayText", &TreeHandlers::displayText, false),
};

// One after the other, as long as there is a view.
void useEverything(const QPointer<SampleTree> &tree)
{
    // Asked for again at each use, since a captured pointer would outlive a view that ended
    // between two steps.
    const auto viewport = [&] { return tree->viewport(); };
    const auto mouse = [&](QEvent::Type type, const QPoint &point, Qt::MouseButtons buttons = Qt::LeftButton) {
        // A move has no button that caused it, so the held ones are passed separately in buttons.
        QMouseEvent event(type, point, viewport()->mapToGlobal(point),
            type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton, buttons, Qt::NoModifier);
        QApplication::sendEvent(viewport(), &event);
    };
    const auto key = [&](QEvent::Type type, Qt::Key key) {
        QKeyEvent event(type, key, Qt::NoModifier);
        QApplication::sendEvent(tree, &event);
    };
    const auto button = [&] { return QPoint(8, tree->rowRect(0).center().y()); };
    const auto cell = [&](int row) { return tree->cellRect(row, 0).center(); };
    const auto header = [&](int column) { return tree->headerRect(column).center(); };
    const QMimeData data;

    // The order matters: a press comes before its release, and the drag enters before it drops.
    // Header 1 is dragged to the left of header 0 to move a column, and the right border of header
    // 1 is pulled to size one. The rectangles are worked out inside the steps, because earlier
    // steps may have changed the layout.
    const std::function<void()> steps[] = {
        [&] { viewport()->grab(); },
        [&] { mouse(QEvent::MouseMove, cell(1), Qt::NoButton); },
        [&] { mouse(QEvent::MouseButtonPress, cell(1)); },
        [&] { mouse(QEvent::MouseButtonRelease, cell(1), Qt::NoButton); },
        [&] { mouse(QEvent::MouseButtonDblClick, cell(0)); },
        [&] { mouse(QEvent::MouseButtonRelease, cell(0), Qt::NoButton); },
        [&] { mouse(QEvent::MouseButtonPress, button()); },
        [&] { mouse(QEvent::MouseButtonRelease, button(), Qt::NoButton); },
        [&] { key(QEvent::KeyPress, Qt::Key_Down); },
        [&] { key(QEvent::KeyRelease, Qt::Key_Down); },
        [&] { mouse(QEvent::MouseButtonPress, header(0)); },
        [&] { mouse(QEvent::MouseButtonRelease, header(0), Qt::NoButton); },
        [&] { mouse(QEvent::MouseButtonPress, header(1)); },
        [&] { mouse(QEvent::MouseMove, header(0) - QPoint(20, 0)); },
        [&] { mouse(QEvent::MouseButtonRelease, header(0) - QPoint(20, 0), Qt::NoButton); },
        [&] { mouse(QEvent::MouseButtonPress, tree->headerRect(1).topRight() + QPoint(1, 5)); },
        [&] { mouse(QEvent::MouseMove, tree->headerRect(1).topRight() + QPoint(20, 5)); },
        [&] { mouse(QEvent::MouseButtonRelease, tree->headerRect(1).topRight() + QPoint(1, 5), Qt::NoButton); },
        [&] {
            QDragEnterEvent enter(cell(1), Qt::CopyAction, &data, Qt::LeftButton, Qt::NoModifier);
            QApplication::sendEvent(viewport(), &enter);
        },
        [&] {
            QDropEvent drop(cell(1), Qt::CopyAction, &data, Qt::LeftButton, Qt::NoModifier);
            QApplication::sendEvent(viewport(), &drop);
        },
        [&] { QCoreApplication::processEvents(); },
        [&] { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); },
    };
    for (const auto &step : steps) {
        // The steps dereference the view, so this has to be checked before each one: any of them
        // may have ended it.
        if (!tree)
            return;
        // An exception that leaves a step ends here, and the next step still runs.
        callHandler(step);
    }
}

TEST(TreeListView, OutlivesHandlersThatThrowOrEndIt)
{
    int reported = 0;
    setExceptionHandler([&](const std::exception &) { ++reported; });
    for (const Event &event : AllEvents) {
        for (Deed deed : AllDeeds) {
            if (deed == Deed::Delete && !event.mayDelete)
                continue;
            SCOPED_TRACE(testing::Message() << event.name << ", deed " << int(deed));
            QPointer<SampleTree> tree = new SampleTree("a(b c) d(e)");
            tree->columns().add({});
            tree->changeOptions().footer = true;
            // Without an accepted drag the drop would not arrive. This is set before install(), so
            // the dragOver entry can replace it.
            tree->handlers.dragOver = [](const BandedHit &, const QDropEvent &, bool &accept) { accept = true; };
            tree->show();
            reported = 0;
            int done = 0;
            event.install(*tree, [&] {
                ++done;
                if (deed == Deed::Throw)
                    throw Error(QStringLiteral("from a handler"));
                if (deed == Deed::Abort)
                    throw SilentAbort();
                if (deed == Deed::Retire)
                    retire(tree);
                else
                    delete tree;
            });
            useEverything(tree);
            EXPECT_GT(done, 0) << "the handler was never called";
            // Holds in both directions: a thrown Error must be reported at least once, and the
            // other deeds must cause no report.
            EXPECT_EQ(reported > 0, deed == Deed::Throw);
            if (deed == Deed::Retire || deed == Deed::Delete) {
                EXPECT_FALSE(tree);
                continue;
            }
            // It still works, also with what the handler had stopped in the middle.
            tree->handlers = {};
            tree->nodeHandlers = {};
            tree->focusNode(nullptr);
            QTest::mouseClick(tree->viewport(), Qt::LeftButton, {}, tree->cellRect(1, 0).center());
            EXPECT_EQ(tree->focusedNode(), tree->nodeAt(1));
            EXPECT_FALSE(tree->viewport()->grab().isNull());
            delete tree;
        }
    }
    // The installed handler refers to a local counter, so it must not stay behind after the test.
    setExceptionHandler(nullptr);
}

// The focus leaves deleted nodes, and its handler may end everything.
TEST(TreeListView, MayGoWhileItsNodesAreDeleted)
{
    for (bool all : {false, true}) {
        QPointer<SampleTree> tree = new SampleTree("a(b) c");
        tree->focusNode(tree->nodeAt(0));
        // Installed after the focus was set, so it runs only when the deletion takes the focus
        // away. The view then dies while clear() or remove() is still running on its nodes.
        tree->nodeHandlers.focusedNodeChanged = [&](TreeNode *, TreeNode *) { delete tree; };
        if (all)
            tree->nodes().clear();
        else
            tree->nodes().remove(tree->nodeAt(0));
        EXPECT_FALSE(tree);
    }
}

} // namespace
