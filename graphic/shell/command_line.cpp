/*
 * Reads the start arguments into a CommandLine by trying each argument against every known option.
 * Arguments that fit none are passed over without an error, and options not given leave the
 * defaults of the struct.
 */
#include "command_line.h"

#include "toolkit/core/error.h"

namespace {

constexpr int LongestFunction = 1000;

quint16 port(const QString &text)
{
    bool isNumber = false;
    const uint number = text.trimmed().toUInt(&isNumber);
    // The range is checked before narrowing, or 65537 would become port 1.
    if (!isNumber || number > 65535)
        throw toolkit::Error(QStringLiteral("'") + text + QStringLiteral("' is not a port"));
    return quint16(number);
}

} // namespace

CommandLine CommandLine::fromArguments(const QStringList &arguments)
{
    CommandLine line;
    line.text = arguments.join(QLatin1Char(' '));
    for (const QString &argument : arguments) {
        // Null when it is another option, empty when nothing follows.
        const auto value = [&argument](const char *option) -> QString {
            const QLatin1String name(option);
            return argument.startsWith(name, Qt::CaseInsensitive) ? argument.mid(name.size()) : QString();
        };
        // Tested for null, not for empty: "/MYPORT=" with nothing behind it reaches port() and
        // raises the error, while the text options below ignore an empty value.
        if (const QString text = value("/MYPORT="); !text.isNull())
            line.ownPort = port(text);
        if (const QString text = value("/SERVERPORT="); !text.isNull())
            line.hostPort = port(text);
        if (const QString text = value("/SERVERHOST="); !text.isEmpty())
            line.host = text;
        if (const QString text = value("--ENC:"); !text.isEmpty())
            line.language = text;
        if (const QString text = value("/SFUNCTION="); !text.isEmpty())
            line.startFunction = text.left(LongestFunction);
    }
    return line;
}
