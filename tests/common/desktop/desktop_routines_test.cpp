/*
 * Exercises the desktop helpers for clipboard, keyboard, documents, components and font sizes
 * against a running Qt application. Several of them work on state shared by the process, namely
 * the clipboard, the held keys and the current DesktopServices, so the tests bring it to a known
 * start or put it back at the end.
 */
#include "common/desktop/character_size.h"
#include "common/desktop/clipboard.h"
#include "common/desktop/component_search.h"
#include "common/desktop/documents.h"
#include "common/desktop/keyboard.h"
#include "tests/support/message_recorder.h"
#include "toolkit/application/held_keys.h"
#include "toolkit/desktop/desktop_services.h"

#include <QClipboard>
#include <QFile>
#include <QGuiApplication>
#include <QLineEdit>
#include <QMimeData>
#include <QTemporaryDir>
#include <QTest>
#include <QUrl>
#include <gtest/gtest.h>

namespace {

TEST(Clipboard, TakesTextHtmlAndFiles)
{
    // Copying nothing leaves a clipboard without text, which gives the checks below a known start.
    UI_CopyHtmlToClipboard("");
    EXPECT_FALSE(UI_ClipboardHasText());
    const QString framed = UI_BuildHtmlClipboardText("<b>a</b>");
    EXPECT_TRUE(UI_BuildHtmlClipboardText("").contains("EndFragment:000083\r\n"));
    // Html may come with or without the clipboard frame; the frame has to be taken off, so both
    // runs expect the same fragment. The backslashes of the path become a proper file URL.
    for (const QString &html : {framed, QString("<b>a</b>")}) {
        UI_CopyHtmlToClipboard("a", html, {"\\tmp\\b.txt"});
        const QMimeData *data = QGuiApplication::clipboard()->mimeData();
        EXPECT_EQ(data->text(), "a");
        EXPECT_EQ(data->html(), "<b>a</b>");
        EXPECT_EQ(data->urls(), QList<QUrl>({QUrl("file:///tmp/b.txt")}));
        EXPECT_TRUE(UI_ClipboardHasText());
    }
}

TEST(Keyboard, TellsTheModifiersAlone)
{
    using toolkit::HeldKeys::set;
    toolkit::HeldKeys::clear();
    set(17, true);
    set(162, true);
    set(1, true);
    // 17 and 162 together set just the middle digit, and 1 does not count as a further key.
    EXPECT_EQ(UI_GetShiftStateText(), "010");
    set(65, true);
    // As soon as an ordinary key is held too, the modifiers are no longer alone and none is
    // reported.
    EXPECT_EQ(UI_GetShiftStateText(), "000");
    toolkit::HeldKeys::clear();
}

TEST(Keyboard, TypesIntoTheFocusedWidget)
{
    QLineEdit edit;
    edit.show();
    edit.activateWindow();
    edit.setFocus();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&edit));
    UI_SendKey('A', Qt::ShiftModifier);
    UI_SendKey('B');
    // Code 8 deletes the B again, which leaves the A.
    UI_SendKey(8);
    // Lets keys that are still queued arrive before the text is read.
    QCoreApplication::processEvents();
    EXPECT_EQ(edit.text(), "A");
}

TEST(Documents, TellTheUserWhyTheyDoNotOpen)
{
    const MessageRecorder messages;
    struct Desktop : toolkit::DesktopServices
    {
        // Accepts lower case endings only. "A.TXT" below can therefore open only if the path is
        // first matched to the real a.txt.
        bool openFile(const QString &path) override { return path.endsWith(".txt"); }
    } desktop;
    toolkit::DesktopServices::setCurrent(&desktop);

    QTemporaryDir folder;
    for (const char *name : {"a.txt", "a.xyz"})
        EXPECT_TRUE(QFile(folder.filePath(name)).open(QIODevice::WriteOnly));
    EXPECT_TRUE(UI_OpenDocument(folder.filePath("A.TXT")));
    EXPECT_FALSE(UI_OpenDocument(folder.filePath("a.xyz")));
    EXPECT_FALSE(UI_OpenDocument(folder.filePath("b.txt")));
    EXPECT_FALSE(UI_OpenDocument(folder.filePath("none/b.txt")));
    // Three failures give three reasons, in the order of the calls: the file exists but nothing
    // opens it, the file is missing, its folder is missing. The successful call adds no message.
    ASSERT_EQ(messages.shown.size(), 3);
    EXPECT_TRUE(messages.shown[0].startsWith("Formato File non Valido:"));
    EXPECT_TRUE(messages.shown[1].startsWith("File non Trovato:"));
    EXPECT_TRUE(messages.shown[2].startsWith("Percorso non Trovato:"));

    // The desktop is a local object, so its pointer must be withdrawn before it goes.
    toolkit::DesktopServices::setCurrent(nullptr);
}

TEST(Components, AreFoundDepthFirst)
{
    // The owner is declared first and so destroyed last; the children leave it before that and are
    // not deleted twice.
    QObject owner, first(&owner), second(&owner), inner(&first);
    inner.setObjectName("Fld ");
    second.setObjectName("FLD");
    // The inner object wins over second because the search goes down into first before it moves
    // on. Blanks around the name and its case do not matter.
    EXPECT_EQ(UI_FindComponentByName(&owner, " fld"), &inner);
    EXPECT_EQ(UI_FindComponentByName(&owner, "x"), nullptr);
    EXPECT_EQ(UI_FindComponentByName(nullptr, "x"), nullptr);
}

TEST(CharacterSize, GrowsWithTheFont)
{
    // Sizes are compared with each other, since the exact pixels depend on the font rendering.
    const QSize small = UI_GetFontCharSize(QFont("DejaVu Sans", 8), false);
    const QSize large = UI_GetFontCharSize(QFont("DejaVu Sans", 16), false);
    EXPECT_GT(large.width(), small.width());
    EXPECT_GT(large.height(), small.height());
    EXPECT_GT(UI_GetFontCharSize(QFont("DejaVu Sans", 8), true).width(), small.width());
}

} // namespace
