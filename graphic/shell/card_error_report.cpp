/*
 * Gathers what an error report needs, the card's name and library, three logs and a picture of the
 * screen, and opens the report with it. A null error is passed on as it is.
 */
#include "card_error_report.h"

#include "card_window.h"
#include "common/dialogs/error_report.h"
#include "common/log/log_files.h"
#include "common/text/translated_texts.h"
#include "platform/standard_folders.h"
#include "toolkit/desktop/desktop_services.h"

namespace {

QString text(const char *key, const char *standard)
{
    return translatedTexts().GetStringByNameDef(QString::fromLatin1(key), QString::fromLatin1(standard));
}

QString pictureOfDesktop(const QPoint &at)
{
    // The fixed name means that each report overwrites the picture of the one before.
    const QString file = platform::StandardFolders::temporary() + QStringLiteral("/GlobalScreenShot.png");
    toolkit::DesktopServices::current().pictureOfScreen(at).save(file);
    return file; // the report leaves out what is not there
}

} // namespace

void SendErrorReport(const TFrmScheda &card, const std::exception *error)
{
    // The arguments are built before the call, so the picture is taken before the report can cover
    // the card.
    UI_ShowErrorReport({.error = error,
        .programCode = logProgramCode(),
        .subject = text("DLP.0056", "Segnalazione di un errore"),
        .information = {text("DLP.0054", "Scheda") + QStringLiteral("       = ") + card.fNomeScheda,
            text("DLP.0055", "Libreria") + QStringLiteral("     = ") + card.fNomeLibreria},
        .files = {logFilePath(QStringLiteral("err")), logFilePath(QStringLiteral("cmn")),
            logFilePath(QStringLiteral("pr")), pictureOfDesktop(card.geometry().center())}});
}
