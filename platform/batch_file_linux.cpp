#include "batch_file.h"

#include <QFileInfo>
#include <QRegularExpression>

namespace platform::BatchFile {

QString word(const QString &text)
{
    static const QRegularExpression plain(QStringLiteral("^[A-Za-z0-9._-]+$"));
    if (plain.match(text).hasMatch())
        return text;
    return u'\'' + QString(text).replace(u'\'', QStringLiteral("'\\''")) + u'\'';
}

ProgramResult run(const QString &path)
{
    const QFileInfo file(path);
    return startProgram({.program = QStringLiteral("sh"),
        .arguments = {QStringLiteral("./") + file.fileName()},
        .folder = file.path(),
        .wait = true});
}

} // namespace platform::BatchFile
