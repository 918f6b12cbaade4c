/*
 * Checks the MenuItem tree by itself, then the popup that exec() builds from it. Parents hold
 * their entries through shared pointers, so a test can watch an entry's lifetime with a weak one.
 * exec() returns only when the menu has closed, so the keys have to be queued before it is called
 * and are pressed from inside its event loop.
 */
#include "toolkit/menu/menu_popup.h"

#include <QApplication>
#include <QMenu>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

using toolkit::MenuItem;
using toolkit::MenuPopup::exec;

namespace {

// Writes the tree depth first with children in brackets, so b holding c gives "b(c)".
QString captions(const MenuItem &menu)
{
    QString text;
    for (const auto &item : menu.children())
        text += item->caption + (item->children().isEmpty() ? QString() : "(" + captions(*item) + ")");
    return text;
}

// Presses keys in the menu that is open on top, one after the other, once there is one.
void pressSoon(const QList<Qt::Key> &keys)
{
    // The timer fires once exec() runs an event loop. The popup is looked up again for each key,
    // since a key may have opened a submenu that is now on top.
    QTimer::singleShot(0, qApp, [keys] {
        for (const Qt::Key key : keys) {
            QWidget *menu = QApplication::activePopupWidget();
            ASSERT_TRUE(menu);
            QTest::keyClick(menu, key);
        }
    });
}

TEST(MenuItem, IsATreeThatOwnsItsEntries)
{
    const auto menu = std::make_shared<MenuItem>();
    const auto a = menu->add("a");
    const auto b = menu->add("b");
    b->add("c")->tag = 7;
    b->add("d");
    // Inserting an entry that already has a parent moves it, so d leaves b and comes first.
    menu->insert(0, b->children().last());
    EXPECT_EQ(captions(*menu), "dab(c)");
    EXPECT_EQ(&b->children().first()->root(), menu.get());
    EXPECT_EQ(menu->find([](const MenuItem &item) { return item.tag == 7; })->caption, "c");
    EXPECT_FALSE(menu->find([](const MenuItem &item) { return item.tag == 8; }));
    // Putting b under its own child would close a circle, so it is refused.
    EXPECT_ANY_THROW(b->children().first()->append(b));

    const auto copy = b->copy();
    b->children().first()->caption = "C";
    EXPECT_EQ(captions(*copy), "c");
    EXPECT_FALSE(copy->parent());
    b->remove();
    EXPECT_EQ(captions(*menu), "da");
    menu->clear();
    EXPECT_FALSE(a->parent());
}

TEST(MenuItem, SurvivesAClickThatEndsItsMenu)
{
    auto menu = std::make_shared<MenuItem>();
    QString clicked;
    std::weak_ptr<MenuItem> item = menu->add("x");
    // The handler drops the last outside owner of the menu, yet reads the sender afterwards.
    // click() must therefore keep the entry alive until the handler returns, and let it go after
    // that.
    item.lock()->onClick = [&](MenuItem &sender) {
        menu.reset();
        clicked += sender.caption;
    };
    MenuItem *entry = item.lock().get();
    entry->enabled = false;
    entry->click();
    EXPECT_EQ(clicked, "");
    entry->enabled = true;
    entry->click();
    EXPECT_EQ(clicked, "x");
    EXPECT_TRUE(item.expired());
}

TEST(MenuPopup, ClicksTheChosenEntryAfterItClosed)
{
    const auto menu = std::make_shared<MenuItem>();
    QString log;
    const auto note = [&](MenuItem &item) {
        log += item.caption;
        EXPECT_FALSE(QApplication::activePopupWidget());
    };
    menu->add("hidden")->visible = false;
    menu->add("first")->onClick = note;
    menu->add("-");
    const auto off = menu->add("off");
    off->enabled = false;
    const auto more = menu->add("R&D");
    more->add("?"); // to be fetched
    more->onOpen = [&](MenuItem &item) {
        log += "open ";
        item.clear();
        item.add("fetched")->onClick = note;
    };

    pressSoon({Qt::Key_Down, Qt::Key_Return});
    exec(menu, {10, 10});
    EXPECT_EQ(log, "first");

    log.clear();
    // Up starts from the end and reaches "R&D", Right opens it, and onOpen swaps the "?" entry for
    // "fetched" before Return chooses it.
    pressSoon({Qt::Key_Up, Qt::Key_Right, Qt::Key_Return});
    exec(menu, {10, 10});
    EXPECT_EQ(log, "open fetched");

    log.clear();
    pressSoon({Qt::Key_Down, Qt::Key_Escape});
    exec(menu, {10, 10});
    EXPECT_EQ(log, "");
}

} // namespace
