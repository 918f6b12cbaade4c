/*
 * Opens a file with the desktop's program for it and reports the first obstacle met.
 */
#include "documents.h"

#include "common/messages/message_service.h"
#include "platform/native_path.h"
#include "toolkit/desktop/desktop_services.h"

#include <QDir>
#include <QFileInfo>

bool UI_OpenDocument(const QString &fileName)
{
    const QFileInfo file(platform::NativePath::toNative(fileName));
    QString problem;
    // The order matters: a missing folder is named before a missing file, and opening is tried
    // only when both exist. The message shows the name as the caller gave it.
    if (!file.dir().exists())
        problem = QStringLiteral("Percorso non Trovato: %1 !");
    else if (!file.exists())
        problem = QStringLiteral("File non Trovato: %1 !");
    else if (!toolkit::DesktopServices::current().openFile(file.filePath()))
        problem = QStringLiteral("Formato File non Valido: %1 !");
    if (!problem.isEmpty())
        UI_ShowMessage(problem.arg(fileName));
    return problem.isEmpty();
}
