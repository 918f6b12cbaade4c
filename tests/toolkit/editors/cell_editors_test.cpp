/*
 * Opens cell editors in a real, active window and drives them with simulated keys, the clipboard
 * and a painter, then checks the resulting text, modified flag or pixels. The fixture resets the
 * format settings and shows the window. open() then puts an editor into it, selects its whole text
 * and asks for its popup, so that the first key typed replaces what was there. The picture and
 * check box tests skip open(), because they ask an editor for a painting or a value without a live
 * widget.
 */
#include "toolkit/core/format_settings.h"
#include "toolkit/editors/memo_edit.h"
#include "toolkit/editors/shown_cell_editors.h"
#include "toolkit/editors/text_cell_editors.h"

#include <QBuffer>
#include <QClipboard>
#include <QGuiApplication>
#include <QPainter>
#include <QTest>
#include <gtest/gtest.h>

using namespace toolkit;

namespace {

// A cell in a window, with its editor open as a view would open it.
class CellEditorTest : public testing::Test
{
protected:
    CellEditorTest()
    {
        FormatSettings::setCurrent({});
        window.resize(300, 300);
        window.show();
        window.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
    }

    void open(CellEditor &editor, const QString &text)
    {
        QWidget *widget = editor.widget();
        // setParent() hides a widget, so show() has to follow it, and the focus comes after that.
        // The text is set before selectAll(), which would otherwise not cover it.
        widget->setParent(&window);
        widget->setGeometry(10, 10, 200, 22);
        editor.setText(text);
        widget->show();
        widget->setFocus();
        editor.selectAll();
        editor.openPopup();
    }

    QWidget window;
};

} // namespace

TEST_F(CellEditorTest, NumbersTakeOnlyWhatBelongsToThem)
{
    NumberCellEditor editor(2);
    open(editor, QStringLiteral("1.234,50"));
    // End drops the selection, so the 7 would become a third decimal of 1.234,50. It is refused,
    // and the editor still counts as unmodified.
    QTest::keyClick(editor.widget(), Qt::Key_End);
    QTest::keyClicks(editor.widget(), QStringLiteral("7"));
    EXPECT_EQ(editor.text(), QStringLiteral("1.234,50"));
    EXPECT_FALSE(editor.isModified());
    editor.selectAll();
    // The x, the second comma and the 5, which would be a third decimal, are refused one by one,
    // while the keys around them still count.
    QTest::keyClicks(editor.widget(), QStringLiteral("-x12,3,45"));
    EXPECT_EQ(editor.text(), QStringLiteral("-12,34"));
    EXPECT_TRUE(editor.isModified());
}

TEST_F(CellEditorTest, LongTextsAreEditedInTheirPopup)
{
    PopupMemoCellEditor editor;
    // The line break counts too: "first" has 5 characters, the break 1 and "second" 6, so the
    // pasted " line" no longer fits.
    editor.memo().setTypingLimit(12);
    open(editor, QStringLiteral("one"));
    ASSERT_TRUE(editor.edit().isPopupOpen());
    QTest::keyClicks(&editor.memo(), QStringLiteral("first"));
    QTest::keyClick(&editor.memo(), Qt::Key_Return);
    QGuiApplication::clipboard()->setText(QStringLiteral("second line"));
    QTest::keyClick(&editor.memo(), Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(editor.text(), QStringLiteral("first\nsecond"));

    // Tab leaves the box and keeps the text, Escape gives back the one from before.
    QTest::keyClick(&editor.memo(), Qt::Key_Tab);
    EXPECT_FALSE(editor.edit().isPopupOpen());
    EXPECT_EQ(editor.text(), QStringLiteral("first\nsecond"));
    editor.openPopup();
    QTest::keyClicks(&editor.memo(), QStringLiteral("gone"));
    QTest::keyClick(&editor.memo(), Qt::Key_Escape);
    EXPECT_EQ(editor.text(), QStringLiteral("first\nsecond"));
}

TEST_F(CellEditorTest, ArrowsLeaveTheTextOnlyAtItsEnds)
{
    struct Case
    {
        int caret;
        Qt::Key key;
        bool keeps;
    };
    const auto keeps = [](const CellEditor &editor, Qt::Key key) {
        return editor.keepsKey(QKeyEvent(QEvent::KeyPress, key, Qt::NoModifier));
    };
    TextCellEditor editor;
    open(editor, QStringLiteral("abc"));
    EXPECT_FALSE(keeps(editor, Qt::Key_Left)) << "a cell that was only entered is passed by";
    // The caret runs from 0 to 3 in "abc". A key is kept while it can still move within the text;
    // Down has no second line to go to.
    for (const Case &c : {Case{0, Qt::Key_Left, false}, Case{0, Qt::Key_Right, true}, Case{3, Qt::Key_Right, false},
             Case{2, Qt::Key_Home, true}, Case{2, Qt::Key_Down, false}}) {
        editor.edit().setCursorPosition(c.caret);
        EXPECT_EQ(keeps(editor, c.key), c.keeps) << c.caret << ' ' << c.key;
    }

    MemoCellEditor memo;
    open(memo, QStringLiteral("one\ntwo"));
    memo.memo().moveCursor(QTextCursor::Start);
    EXPECT_TRUE(keeps(memo, Qt::Key_Down));
    EXPECT_FALSE(keeps(memo, Qt::Key_Up));
}

TEST_F(CellEditorTest, PicturesKeepTheirProportionsInTheMiddle)
{
    QImage wide(40, 10, QImage::Format_RGB32);
    wide.fill(Qt::red);
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    wide.save(&buffer, "PNG");

    QImage cell(102, 102, QImage::Format_RGB32);
    cell.fill(Qt::white);
    QPainter painter(&cell);
    CellPaint paint;
    paint.painter = &painter;
    paint.rect = cell.rect();
    ImageCellEditor().paint(paint, BandedLook(window.palette(), false), bytes);
    painter.end();
    // At the full width the 4:1 picture is about 25 pixels high, roughly from y 38 to 64. So
    // (3,41) shows that it was enlarged, and (51,35) that it was not stretched.
    EXPECT_EQ(cell.pixelColor(51, 51), QColor(Qt::red));
    EXPECT_EQ(cell.pixelColor(3, 41), QColor(Qt::red));
    EXPECT_EQ(cell.pixelColor(51, 35), QColor(Qt::white));
}

TEST_F(CellEditorTest, CheckBoxesTakeTurns)
{
    CheckBoxCellEditor editor;
    // A value that is not set counts as unchecked, so its turn leads to the checked value.
    EXPECT_EQ(editor.toggled(QVariant()), QStringLiteral("1"));
    EXPECT_EQ(editor.toggled(QStringLiteral("1")), QStringLiteral(" "));
    editor.setValues(true, false);
    EXPECT_EQ(editor.toggled(true), false);
}
