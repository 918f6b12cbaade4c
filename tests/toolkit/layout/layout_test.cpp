/*
 * Checks docking, anchoring, the edge splitter and focus scopes against exact pixels and an exact
 * order of notices. Widgets join a layout through AlignLayout::of(parent), and their geometry is
 * compared right after docking, after an explicit arrange(), or after the shown window is resized.
 * The splitter is driven by mouse events sent to it, and the focus test moves the focus between
 * nested widgets and between two windows, collecting notices in a single list.
 */
#include "toolkit/focus/focus_scopes.h"
#include "toolkit/layout/align_layout.h"
#include "toolkit/layout/edge_splitter.h"

#include <QLineEdit>
#include <QTest>
#include <gtest/gtest.h>
#include <memory>

using namespace toolkit;

namespace {

// The size is set before docking because the layout keeps the extent that fits the edge: height
// for Top, width for Left and Right. The other extent, given as 1, is stretched.
QWidget *child(QWidget &parent, int width, int height, AlignLayout::Edge edge, int rank = 0)
{
    auto *widget = new QWidget(&parent);
    widget->resize(width, height);
    AlignLayout::of(&parent).dock(widget, edge, rank);
    return widget;
}

TEST(AlignLayout, DocksFromTheOutsideInBeforeAnythingIsShown)
{
    QWidget window;
    window.resize(400, 300);
    QWidget *client = child(window, 1, 1, AlignLayout::Client);
    QWidget *top = child(window, 1, 50, AlignLayout::Top);
    QWidget *left = child(window, 100, 1, AlignLayout::Left);
    QWidget *second = child(window, 1, 20, AlignLayout::Top);
    QWidget *first = child(window, 1, 10, AlignLayout::Top, -1);
    QWidget *inner = child(*client, 30, 1, AlignLayout::Right);
    // Rank beats docking order: first has rank -1 and lands above top, though it was docked last.
    // Left then starts at y 60, and second, docked after left, starts at x 100. Client takes the
    // rest although it was docked first: 300 - 10 - 50 - 20 = 220 high.
    EXPECT_EQ(first->geometry(), QRect(0, 0, 400, 10));
    EXPECT_EQ(top->geometry(), QRect(0, 10, 400, 50));
    EXPECT_EQ(left->geometry(), QRect(0, 60, 100, 240));
    EXPECT_EQ(second->geometry(), QRect(100, 60, 300, 20));
    EXPECT_EQ(client->geometry(), QRect(100, 80, 300, 220));
    EXPECT_EQ(inner->geometry(), QRect(270, 0, 30, 220));

    left->hide();
    AlignLayout::of(&window).arrange();
    EXPECT_EQ(client->geometry(), QRect(0, 80, 400, 220));
    EXPECT_EQ(inner->x(), 370);
    window.show();
    window.resize(200, 40); // smaller than what is docked
    EXPECT_EQ(client->height(), 0);
}

TEST(AlignLayout, UndockedChildrenFollowTheirAnchors)
{
    QWidget window;
    window.resize(200, 100);
    auto *logo = new QWidget(&window);
    logo->setGeometry(150, 10, 40, 20);
    AlignLayout::of(&window).anchor(logo, Qt::RightEdge | Qt::TopEdge);
    auto *text = new QWidget(&window);
    text->setGeometry(10, 40, 100, 20);
    AlignLayout::of(&window).anchor(text, Qt::LeftEdge | Qt::RightEdge | Qt::BottomEdge);
    window.show();
    window.resize(300, 200);
    // The window grows by 100 each way. The logo keeps its 10 pixels to the right edge, so x is
    // 300 - 10 - 40 = 250. The text is held on both sides, so it widens from 100 to 200, and its
    // bottom anchor moves y from 40 to 140.
    EXPECT_EQ(logo->geometry(), QRect(250, 10, 40, 20));
    EXPECT_EQ(text->geometry(), QRect(10, 140, 200, 20));
}

TEST(EdgeSplitter, ResizesThePanelBesideItWithinLimits)
{
    QWidget window;
    window.resize(400, 300);
    QWidget *right = child(window, 100, 1, AlignLayout::Right);
    EdgeSplitter splitter(right);
    QWidget *client = child(window, 1, 1, AlignLayout::Client);
    window.show();
    EXPECT_EQ(splitter.geometry(), QRect(297, 0, 3, 300));
    QTest::mousePress(&splitter, Qt::LeftButton, {}, QPoint(1, 50));
    // Pressed at x 1 and moved to -49, the splitter goes 50 to the left, so the panel grows from
    // 100 to 150 and the client keeps 400 - 150 - 3 = 247.
    QTest::mouseMove(&splitter, QPoint(-49, 50));
    EXPECT_EQ(right->width(), 150);
    EXPECT_EQ(client->width(), 247);
    QTest::mouseMove(&splitter, QPoint(2000, 50));
    EXPECT_EQ(right->width(), EdgeSplitter::SmallestSize);
}

TEST(FocusScopes, TellLeavesFromInsideAndEntersFromOutside)
{
    QWidget window;
    QStringList told;
    const auto scope = [&](QWidget *parent, const QString &name) {
        auto *widget = new QWidget(parent);
        FocusScopes::watch(widget, {[&told, name] { told << "+" + name; }, [&told, name] { told << "-" + name; }});
        return widget;
    };
    QWidget *a = scope(&window, "a");
    QWidget *b = scope(a, "b");
    QWidget *c = scope(&window, "c");
    QWidget *d = scope(c, "d");
    auto *inB = new QLineEdit(b), *alsoInB = new QLineEdit(b), *inD = new QLineEdit(d);
    const auto toFront = [](QWidget &shown) {
        shown.show();
        shown.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&shown));
    };
    toFront(window);
    inB->setFocus();
    alsoInB->setFocus();
    {
        QLineEdit other; // another window
        toFront(other);
        other.setFocus();
    }
    toFront(window);
    inD->setFocus();
    // Moving within b says nothing, and neither does a visit to another window. Leaving runs from
    // the inner scope outwards, entering from the outer one inwards.
    EXPECT_EQ(told.join(' ').toStdString(), "+a +b -b -a +c +d");
}

} // namespace
