/*
 * Starts the client: it sets up the application, log, exception handler and message boxes, reads
 * the command line, then runs the event loop with the main form and the tray form connected by
 * signals. When the loop ends it deletes the session folder and fetches the arguments for a
 * successor, which is started after both forms are gone. An exception on the way is logged, and
 * the exit code stays 0.
 */
#include "common/dialogs/message_boxes.h"
#include "common/images/image_provider.h"
#include "common/log/log_writer.h"
#include "common/settings/client_configuration.h"
#include "common/system/session_folder.h"
#include "common/system/user_folders.h"
#include "common/text/italian_texts.h"
#include "graphic/card/graphic_session.h"
#include "graphic/shell/application_exceptions.h"
#include "graphic/shell/hint_style.h"
#include "graphic/shell/main_form.h"
#include "graphic/shell/start_form.h"
#include "platform/program_start.h"
#include "platform/standard_folders.h"
#include "toolkit/application/program_application.h"
#include "toolkit/core/call_handler.h"

namespace {

void prepareImages()
{
    TUIGetImage &images = TUIGetImage::shared();
    const QString program = platform::StandardFolders::program();
    images.DirImage = program + QStringLiteral("/MIRVAL_IMG/");
    images.DirIcon = program + QStringLiteral("/MIRVAL_ICO/");
    images.CacheActive = true;
    // Most cards show some of these.
    images.PreLoadIcons(QStringLiteral("J1"));
    images.PreLoadImages(QStringLiteral("TA"));
}

} // namespace

int main(int argc, char **argv)
{
    toolkit::ProgramApplication application(argc, argv);
    // Closing the last window must not end the loop; the exit calls below do.
    application.setQuitOnLastWindowClosed(false);
    ItalianTexts texts;
    application.installTranslator(&texts);
    application.setStyle(new HintStyle);
    UI_InitUserFolders();
    setLogEnabled(true);
    toolkit::setExceptionHandler(reportApplicationException);
    MessageBoxes boxes;
    MessageService::setCurrent(&boxes);

    // Declared outside the try block because the form that supplies it is destroyed at the block's
    // end.
    QStringList successorArguments;
    try {
        const CommandLine line = CommandLine::fromArguments(application.arguments());
        GraphicSession::current().language = loadEncodings(line.language);
        prepareImages();
        TMainForm form(line);
        TStartForm tray([] { QCoreApplication::exit(0); });
        QObject::connect(&form, &TMainForm::setupReceived, &application, [&tray] { tray.showReady(); });
        QObject::connect(&form, &TMainForm::sessionStarted, &application, [&tray] { tray.showSession(); });
        // Queued, so that a finish signalled inside start() is handled once exec() runs; an exit()
        // called before exec() would have no effect.
        QObject::connect(
            &form, &TMainForm::finished, &application, [] { QCoreApplication::exit(0); }, Qt::QueuedConnection);
        form.start();
        application.exec();
        deleteSessionFolder();
        successorArguments = form.successorArguments();
    } catch (const std::exception &error) {
        LogError(QStringLiteral("TMainForm.FormCreate"), QStringLiteral("Generico"), {}, &error);
    }
    if (!successorArguments.isEmpty())
        platform::startProgram({.program = QCoreApplication::applicationFilePath(), .arguments = successorArguments});
    // boxes is a local of main, so the service must let go of it before it is destroyed.
    MessageService::setCurrent(nullptr);
    return 0; // whatever ended it: the host client asks for nothing else
}
