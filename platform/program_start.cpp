#include "program_start.h"

#include "native_path.h"

#include <QDir>
#include <algorithm>

namespace platform {
namespace {

bool isBlank(QChar character)
{
    return character.isSpace();
}

} // namespace

QString findProgramFile(const QString &folder, const QString &name)
{
    const QString asWritten = QDir(folder).filePath(name);
    QString found = NativePath::toNative(asWritten);
    if (QFileInfo(found).isFile())
        return found;
    const QLatin1String extension(".exe");
    if (name.endsWith(extension, Qt::CaseInsensitive)) {
        found = NativePath::toNative(asWritten.chopped(extension.size()));
        if (QFileInfo(found).isFile())
            return found;
    }
    return asWritten;
}

QStringList splitArguments(const QString &text)
{
    QStringList arguments;
    QString argument;
    bool begun = false, quoted = false;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar character = text[i];
        if (character == u'"') {
            if (quoted && text.mid(i + 1, 1) == u'"')
                argument += text[++i];
            else
                quoted = !quoted;
            begun = true;
        } else if (quoted || !isBlank(character)) {
            argument += character;
            begun = true;
        } else if (begun) {
            arguments += std::exchange(argument, {});
            begun = false;
        }
    }
    if (begun)
        arguments += argument;
    return arguments;
}

QString joinArguments(const QStringList &arguments)
{
    QStringList written;
    for (QString argument : arguments) {
        const bool plain = !argument.isEmpty() && !argument.contains(u'"')
            && std::none_of(argument.cbegin(), argument.cend(), isBlank);
        if (!plain)
            argument = u'"' + argument.replace(u'"', QStringLiteral("\"\"")) + u'"';
        written += argument;
    }
    return written.join(u' ');
}

} // namespace platform
