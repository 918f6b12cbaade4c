/*
 * Takes a failure or a remark from the user to its destination. UI_ShowErrorReport runs the
 * dialog, gathers the answers into one Report and hands that to the mail program, to SMTP or to a
 * folder on disk, which also takes what could not be sent. SMTP and copying run on another thread
 * inside waitDuring, which returns only when they are done, so they may use the caller's locals.
 */
#include "error_report.h"

#include "common/log/log_writer.h"
#include "common/messages/message_service.h"
#include "common/net/smtp_mail.h"
#include "common/text/fields.h"
#include "common/text/path_parts.h"
#include "common/text/text_files.h"
#include "error_report_dialog.h"
#include "platform/file_operations.h"
#include "platform/mail_program.h"
#include "platform/standard_folders.h"
#include "report_text.h"
#include "toolkit/desktop/desktop_services.h"
#include "wait_window.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QScopedValueRollback>

namespace FileOperations = platform::FileOperations;

namespace {

const QString LineEnd = QStringLiteral("\r\n");

// Holds the request by reference, so it must not outlive the call of UI_ShowErrorReport that
// builds it.
struct Report
{
    const ErrorReportRequest &request;
    QStringList lines;
    QStringList recipients;
    QStringList files;
};

// Reads the first ten fields and drops blank ones: "a; ;b" gives "a" and "b". Fields after the
// tenth are not read, even if earlier ones were blank.
QStringList recipientsIn(const QString &text)
{
    constexpr int Maximum = 10;
    QStringList recipients;
    for (int i = 1; i <= Maximum; ++i) {
        const QString recipient = UI_ExtractString(text, i, QLatin1Char(';')).trimmed();
        if (!recipient.isEmpty())
            recipients += recipient;
    }
    return recipients;
}

// Missing files and folders drop out here, before the list goes to mail, SMTP or copying.
QStringList existingFiles(const QStringList &files)
{
    QStringList existing;
    for (const QString &file : files) {
        if (QFileInfo(file).isFile())
            existing += file;
    }
    return existing;
}

bool openInMailProgram(const Report &report)
{
    return platform::openMailDraft(
        {report.recipients, reportSubject(report.request), report.lines.join(LineEnd), report.files});
}

// What sendMail throws on its thread comes out of waitDuring and ends here. The false makes the
// caller save the report instead.
bool sendBySmtp(const Report &report)
{
    const Mail mail = {report.request.sender, report.recipients, reportSubject(report.request),
        report.lines.join(LineEnd), report.files};
    try {
        waitDuring(reportText("DLP.0077") + QStringLiteral(" ..."), [&] { sendMail(report.request.smtpServer, mail); });
        return true;
    } catch (const std::exception &error) {
        LogError(QStringLiteral("UI_SendErrorReportSmtp"), QStringLiteral("Generico"), QString(), &error);
        UI_ShowMessage(reportText("DLP.0315"));
        return false;
    }
}

void saveInFolder(const Report &report)
{
    // The time down to the second is part of the path, so reports saved one after another get
    // folders of their own.
    const QString folder = platform::StandardFolders::applicationData() + QStringLiteral("/Mirval/Dump_")
        + UI_CleanPathPart(report.request.programCode, true) + QLatin1Char('/')
        + QDateTime::currentDateTime().toString(QStringLiteral("dd_MM_yyyy_HH_mm_ss")) + QLatin1Char('/');
    const QString title = reportText("DLP.0079") + QStringLiteral(": ") + reportSubject(report.request);
    const QStringList lines = QStringList{title} + report.lines;
    waitDuring(reportText("DLP.0078") + QStringLiteral(" ..."), [&] {
        QDir().mkpath(folder);
        UI_SaveTextToFile(folder + QStringLiteral("Informazioni.txt"), lines.join(LineEnd) + LineEnd);
        for (const QString &file : report.files)
            FileOperations::copyFile(file, folder + QFileInfo(file).fileName(), FileOperations::Existing::Replace);
    });
    toolkit::DesktopServices::current().openFile(folder);
}

} // namespace

void UI_ShowErrorReport(const ErrorReportRequest &request)
{
    static bool isOpen = false;
    if (silentMode() || isOpen) // the failure may come again with every event
        return;
    // Clears the flag on every way out, exceptions included. It stays set while sending and
    // saving, because their waiting runs events too.
    const QScopedValueRollback open(isOpen, true);
    toolkit::setBusy(false);
    toolkit::DesktopServices::current().beep();
    ErrorReportDialog dialog(request);
    const int choice = dialog.exec();
    if (choice == ErrorReportDialog::Close)
        return;

    // The dialog is closed by now but still exists, so its fields can be read.
    const Report report = {request, reportLines(request, dialog.description()), recipientsIn(dialog.recipients()),
        existingFiles(request.files)};
    // SMTP is tried only if no mail draft was opened: with useMailProgram false it comes first,
    // and with Save chosen neither is tried.
    const bool isSent = choice == ErrorReportDialog::Send
        && ((request.useMailProgram && openInMailProgram(report)) || sendBySmtp(report));
    if (!isSent)
        saveInFolder(report);
}
