/*
 * Drives TabPages and its strip with four captioned pages, by mouse and by calls, and compares the
 * active page, the tab positions and the page geometry. Pages are reached by index, tabs by their
 * rectangles in the strip, and both must stay in step when pages move, leave or are deleted.
 */
#include "tests/support/pictures.h"
#include "toolkit/tabs/tab_pages.h"
#include "toolkit/tabs/tab_strip.h"

#include <QLabel>
#include <QTest>
#include <gtest/gtest.h>

using namespace toolkit;

namespace {

class Tabs : public testing::Test
{
protected:
    Tabs()
    {
        // 300 pixels are too narrow for the four captions in one row. At 900 they fit.
        pages.resize(300, 200);
        for (const char *name : {"Clienti", "Ordini", "Giacenze di magazzino", "Scadenzario"})
            pages.insertPage(-1, new QLabel(name), name);
        pages.show();
    }

    void click(int index)
    {
        QTest::mouseClick(&pages.strip(), Qt::LeftButton, {}, pages.strip().tabRect(index).center());
    }

    TabPages pages;
};

TEST_F(Tabs, WrapIntoRowsAndShowTheChosenPage)
{
    EXPECT_EQ(pages.activePage(), nullptr);
    click(2);
    EXPECT_EQ(pages.activePage(), pages.page(2));
    EXPECT_TRUE(pages.page(2)->isVisible());
    EXPECT_GT(pages.strip().tabRect(3).y(), 0) << "a second row";
    EXPECT_EQ(pages.page(2)->y(), pages.strip().height());
    savePictureOf(pages, "tabs");
    pages.resize(900, 200);
    EXPECT_EQ(pages.strip().tabRect(3).y(), 0);
}

TEST_F(Tabs, ShowAPageWhoseTabIsHidden)
{
    for (int i = 0; i < 4; ++i)
        pages.setTabVisible(pages.page(i), false);
    pages.setActivePage(pages.page(1));
    EXPECT_TRUE(pages.page(1)->isVisible());
    // With all tabs hidden the strip takes no room, so the page fills the whole widget.
    EXPECT_EQ(pages.page(1)->geometry(), pages.rect());
    pages.setActivePage(nullptr);
    EXPECT_FALSE(pages.page(1)->isVisible());
}

TEST_F(Tabs, PagesMoveAndVanish)
{
    pages.setActivePage(pages.page(1));
    QWidget *orders = pages.page(1);
    pages.movePage(orders, 3);
    // The active page stays active when moved, so the current index follows it from 1 to 3.
    EXPECT_EQ(pages.strip().current(), 3);
    EXPECT_EQ(pages.caption(orders), "Ordini");
    TabPages other;
    // Inserting a page elsewhere takes it out of its old owner, which is left with no active page.
    other.insertPage(0, orders, "Ordini");
    EXPECT_EQ(pages.pageCount(), 3);
    EXPECT_EQ(pages.activePage(), nullptr);
    delete pages.page(0);
    EXPECT_EQ(pages.pageCount(), 2);
    EXPECT_EQ(pages.strip().count(), 2);
}

} // namespace
