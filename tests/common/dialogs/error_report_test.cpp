/*
 * Operates the error report dialog as a user would and follows the report on its three ways:
 * through the mail program, to an SMTP server, or into a folder on disk. The fixture prepares a
 * request, show() opens the dialog and acts on it, and the tests then look at what arrived.
 * QuietDesktop notes the folder opened after saving, so an empty path there means that nothing was
 * saved. MessageRecorder catches the messages that would otherwise be shown.
 */
#include "common/dialogs/error_report.h"
#include "common/dialogs/error_report_dialog.h"
#include "platform/standard_folders.h"
#include "tests/support/message_recorder.h"
#include "tests/support/pictures.h"
#include "toolkit/core/error.h"
#include "toolkit/desktop/desktop_services.h"

#include <QApplication>
#include <QDir>
#include <QLabel>
#include <QLineEdit>
#include <QProcess>
#include <QPushButton>
#include <QRegularExpression>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

namespace {

// Makes itself the current desktop for as long as it lives, so that no real folder opens and no
// sound is heard.
class QuietDesktop : public toolkit::DesktopServices
{
public:
    QuietDesktop() { setCurrent(this); }
    ~QuietDesktop() override { setCurrent(nullptr); }
    bool openFile(const QString &path) override
    {
        opened = path;
        return true;
    }
    void beep() override { }
    QString opened;
};

QByteArray contentOf(const QString &path)
{
    QFile file(path);
    // An unreadable file reads as empty, so a comparison fails with a clear difference.
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// Keeps the mails that it receives as files.
class MailServer
{
public:
    MailServer()
    {
        // Listening without a port lets the system choose a free one. It is closed again so that
        // the mail server can take the same number.
        QTcpServer free;
        free.listen(QHostAddress::LocalHost);
        address = QStringLiteral("127.0.0.1:%1").arg(free.serverPort());
        free.close();
        process.start("/usr/bin/python3",
            {"-m", "aiosmtpd", "-n", "-l", address, "-c", "aiosmtpd.handlers.Mailbox", folder.path() + "/mails"});
        // The process needs time to start, and a report sent earlier would find nobody.
        EXPECT_TRUE(QTest::qWaitFor([this] { return answers(); }, 20000));
    }
    ~MailServer()
    {
        process.terminate();
        // Waits for the end, so that the server no longer writes when its folder is removed.
        process.waitForFinished();
    }

    QList<QByteArray> mails() const
    {
        QList<QByteArray> result;
        // The Mailbox handler keeps a maildir, in which delivered mails lie under "new", one file
        // each.
        for (const QFileInfo &file : QDir(folder.path() + "/mails/new").entryInfoList(QDir::Files))
            result += contentOf(file.filePath());
        return result;
    }

    QString address;

private:
    bool answers() const
    {
        QTcpSocket socket;
        socket.connectToHost("127.0.0.1", address.section(':', 1).toUShort());
        // An SMTP server speaks first, so received bytes prove more than an accepted connection
        // would.
        return socket.waitForReadyRead(200);
    }

    QTemporaryDir folder;
    QProcess process;
};

class ErrorReport : public testing::Test
{
protected:
    ErrorReport()
    {
        QFile file(log);
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write("line of the log");
        request.programCode = "MIVEXD";
        // Accents and length force the subject to be encoded and spread over several header lines.
        request.subject = "Segnalazione di errore \u00e8 arrivata, con un oggetto pi\u00f9 lungo di una riga ";
        request.sender = "korvo@example.org";
        request.recipients = "help@example.org;other@example.org";
        request.information = {"Scheda       = ORDINI"};
        // The second file does not exist. It must be left out without stopping the report.
        request.files = {log, folder.path() + "/missing.png"};
    }

    // Shows the report and lets the user act on it.
    void show(const std::function<void(ErrorReportDialog &)> &act)
    {
        // The report does not return before its dialog closes. The action is therefore queued
        // beforehand and runs inside the dialog's own event loop.
        QTimer::singleShot(0, qApp, [&act] {
            auto *dialog = dynamic_cast<ErrorReportDialog *>(QApplication::activeModalWidget());
            ASSERT_TRUE(dialog && QTest::qWaitForWindowActive(dialog));
            act(*dialog);
        });
        UI_ShowErrorReport(request);
    }

    // Finds a button by its exact text; null if there is none.
    static QPushButton *button(ErrorReportDialog &dialog, const QString &text)
    {
        for (QPushButton *button : dialog.findChildren<QPushButton *>()) {
            if (button->text() == text)
                return button;
        }
        return nullptr;
    }

    QTemporaryDir folder;
    // Built from folder, which therefore has to be declared before it.
    const QString log = folder.path() + "/1_USR_MIVEXD.ERR";
    ErrorReportRequest request;
    QuietDesktop desktop;
    MessageRecorder messages;
};

TEST_F(ErrorReport, GoesToTheMailServerWithItsFiles)
{
    const MailServer server;
    request.smtpServer = server.address;
    // The request keeps only a pointer, so the error must outlive the dialog.
    const toolkit::Error error("Impossibile leggere la scheda \"ORDINI\": il documento non \u00e8 completo.");
    request.error = &error;
    show([](ErrorReportDialog &dialog) {
        auto *recipients = dialog.findChild<QLineEdit *>();
        // The empty part between the two semicolons must not become a recipient.
        recipients->setText("first@example.org;;added@example.org");
        // Typing goes to whichever widget has the focus, so this also checks that the dialog
        // starts in the description. The \r begins a new line there.
        QTest::keyClicks(QApplication::focusWidget(), "I opened the card.\rThen this came.");
        savePictureOf(dialog, "error_report");
        QTest::mouseClick(button(dialog, "Invia"), Qt::LeftButton);
    });

    ASSERT_EQ(server.mails().size(), 1);
    const QByteArray mail = server.mails().first();
    EXPECT_TRUE(mail.contains("X-RcptTo: first@example.org, added@example.org")) << mail.toStdString();
    EXPECT_TRUE(mail.contains("\nFrom: <korvo@example.org>"));
    EXPECT_TRUE(mail.contains("\nI opened the card.\nThen this came."));
    EXPECT_TRUE(mail.contains("filename=\"1_USR_MIVEXD.ERR\""));
    // The 15 bytes of the log give 20 characters of Base64, which fit on one line and can be
    // searched for unbroken.
    EXPECT_TRUE(mail.contains(QByteArray("line of the log").toBase64()));

    QByteArray subject;
    // A long subject arrives as several encoded words. Their bytes are joined before they are read
    // as UTF-8, so a letter divided between two words comes out whole.
    QRegularExpressionMatchIterator words =
        QRegularExpression("=\\?utf-8\\?B\\?([^?]*)\\?=").globalMatch(QString::fromLatin1(mail));
    while (words.hasNext())
        subject += QByteArray::fromBase64(words.next().captured(1).toLatin1());
    EXPECT_TRUE(QString::fromUtf8(subject).startsWith(request.subject + '[')) << subject.toStdString();

    EXPECT_EQ(desktop.opened, "") << "a sent report is not saved";
    EXPECT_TRUE(messages.shown.isEmpty());
}

TEST_F(ErrorReport, OpensInTheMailProgramFirst)
{
    // Writes a script in place of xdg-email that stores its arguments, one per line, beside itself
    // and ends with the given code. The file closes with the lambda, before anyone runs it.
    const auto installMailProgram = [this](int exitCode) {
        QFile program(folder.path() + "/xdg-email");
        ASSERT_TRUE(program.open(QIODevice::WriteOnly));
        program.write("#!/bin/sh\nprintf '%s\\n' \"$@\" >\"${0%/*}/arguments\"\nexit " + QByteArray::number(exitCode));
        program.setPermissions(QFile::ReadOwner | QFile::ExeOwner | QFile::WriteOwner);
    };
    const QByteArray path = qgetenv("PATH");
    // The folder goes in front, so the script is found before an installed program. The old value
    // returns at the end of the test.
    qputenv("PATH", folder.path().toUtf8() + ':' + path);
    request.useMailProgram = true;
    request.smtpServer = "127.0.0.1:1"; // nobody answers there
    const auto send = [](ErrorReportDialog &dialog) { QTest::mouseClick(button(dialog, "Invia"), Qt::LeftButton); };

    installMailProgram(0);
    show(send);
    EXPECT_EQ(desktop.opened, "");
    const QString arguments = QString::fromUtf8(contentOf(folder.path() + "/arguments"));
    // The address follows directly on the log, which shows that the missing picture was not
    // attached. The recipients are divided at the semicolon into separate arguments.
    EXPECT_TRUE(arguments.contains("--attach\n" + log + "\nhelp@example.org\nother@example.org\n"));
    EXPECT_TRUE(arguments.contains(request.subject + '['));

    // An exit code other than 0 counts as a refusal. The report then tries the server and, failing
    // there too, is saved.
    installMailProgram(3);
    show(send);
    EXPECT_NE(desktop.opened, "") << "neither program nor server took the report";
    qputenv("PATH", path);
}

TEST_F(ErrorReport, IsSavedWhenItCannotBeSent)
{
    // The request names no server, so pressing Invia ends with one message and a saved folder.
    show([](ErrorReportDialog &dialog) { QTest::mouseClick(button(dialog, "Invia"), Qt::LeftButton); });
    EXPECT_EQ(messages.shown.size(), 1);
    const QString dump = platform::StandardFolders::applicationData() + "/Mirval/Dump_MIVEXD/";
    ASSERT_TRUE(desktop.opened.startsWith(dump)) << desktop.opened.toStdString();
    // The attached files are copied into the folder under their own names.
    EXPECT_EQ(contentOf(desktop.opened + "1_USR_MIVEXD.ERR"), "line of the log");
    const QStringList lines = QString::fromLatin1(contentOf(desktop.opened + "Informazioni.txt")).split("\r\n");
    ASSERT_GT(lines.size(), 14);
    EXPECT_TRUE(lines[0].startsWith("Segnalazione: " + request.subject + '['));
    EXPECT_TRUE(QRegularExpression("^Data = \\d\\d-\\d\\d-\\d{4}$").match(lines[1]).hasMatch());
    EXPECT_EQ(lines[3], QString(76, '='));
    // The caller's own information follows the general lines, unchanged.
    EXPECT_EQ(lines[12], "Scheda       = ORDINI");
}

TEST_F(ErrorReport, WithoutAnErrorOffersOnlyWhatCanBeDone)
{
    request.useMailProgram = true;
    show([this](ErrorReportDialog &dialog) {
        savePictureOf(dialog, "report_without_error");
        EXPECT_FALSE(button(dialog, "Invia")->isEnabled());
        EXPECT_TRUE(button(dialog, "Salva")->isEnabled());
        // The request carries no error, so the dialog must not speak of an unexpected one.
        for (const QLabel *label : dialog.findChildren<QLabel *>())
            EXPECT_FALSE(label->text().contains("errore inatteso"));
        UI_ShowErrorReport(request); // comes back at once: one report is open
        QTest::keyClick(&dialog, Qt::Key_Escape);
    });
    // Escape closes the report without saving it.
    EXPECT_EQ(desktop.opened, "");

    setSilentMode(true);
    // In silent mode no dialog may open. Nothing is queued to close it here, so the test would
    // hang if one did.
    UI_ShowErrorReport(request);
    setSilentMode(false);
}

} // namespace
