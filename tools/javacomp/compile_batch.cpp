#include "compile_batch.h"

#include "platform/batch_file.h"

#include <QDir>
#include <QFile>
#include <cstdio>

namespace {

QString compileCommand(const QString &fileName)
{
    // The compiler would take these for an option, or for a file of options.
    const bool isTakenForOption = fileName.startsWith(u'-') || fileName.startsWith(u'@');
    const QString file = isTakenForOption ? QStringLiteral("./") + fileName : fileName;
    return QStringLiteral("javac ") + platform::BatchFile::word(file);
}

} // namespace

void compileFolder(const QString &folder)
{
    QFile batch(folder + QStringLiteral("/jc.bat"));
    if (!batch.open(QIODevice::WriteOnly | QIODevice::Text)) {
        std::fprintf(stderr, "%s: %s\n", qPrintable(batch.fileName()), qPrintable(batch.errorString()));
        return; // an older one may tell of other files
    }
    for (const QString &source : QDir(folder).entryList({QStringLiteral("*.java")}, QDir::Files, QDir::Name))
        batch.write(compileCommand(source).toLocal8Bit() + '\n');
    batch.close();
    platform::BatchFile::run(batch.fileName());
}
