/*
 * Starts the guard: sets up folders, version, log and message boxes, then runs the event loop for
 * as long as the guard watches.
 */
#include "common/dialogs/message_boxes.h"
#include "common/log/log_writer.h"
#include "common/system/program_identity.h"
#include "common/system/user_folders.h"
#include "guard/start_form.h"
#include "toolkit/application/program_application.h"
#include "toolkit/core/call_handler.h"

int main(int argc, char **argv)
{
    toolkit::ProgramApplication application(argc, argv);
    application.setApplicationDisplayName(QStringLiteral("Mirval Business Continuity Process Control"));
    // The guard lives in the tray, so closing a message box as the last window must not end it.
    application.setQuitOnLastWindowClosed(false);
    UI_InitUserFolders();
    setProgramVersions({QStringLiteral("1.4"), {}});
    setLogEnabled(true);
    toolkit::setExceptionHandler([](const std::exception &error) {
        LogError(QStringLiteral("TStartForm.ApplicationException"), QStringLiteral("Generico"), {}, &error);
    });
    MessageBoxes boxes;
    MessageService::setCurrent(&boxes);

    int result = 0;
    // Before the event loop runs, nothing can end it.
    if (TStartForm guard(application.arguments()); guard.isWatching())
        result = application.exec();
    // The service must let go of boxes before that local object is destroyed. The guard, which
    // shows messages through it, is gone by now.
    MessageService::setCurrent(nullptr);
    return result;
}
