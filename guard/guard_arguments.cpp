/*
 * Reads the guard's command line into a plain structure. Each argument is compared with a table of
 * prefixes, and the matching entry stores the rest of the text; arguments without a known prefix
 * are collected for the program to be started.
 */
#include "guard_arguments.h"

#include "platform/program_start.h"

#include <algorithm>
#include <functional>

GuardArguments GuardArguments::read(const QStringList &arguments)
{
    GuardArguments result;
    // Text that is no number gives 0 and a negative number is raised to 0, so neither is watched.
    const auto number = [](const QString &text) { return std::max(text.trimmed().toLongLong(), 0LL); };
    const std::pair<const char *, std::function<void(const QString &)>> options[] = {
        {"-JAVA:", [&](const QString &rest) { result.java = number(rest); }},
        {"-KORTRAY:", [&](const QString &rest) { result.kortray = number(rest); }},
        {"-KORUICLT:", [&](const QString &rest) { result.koruiclt = number(rest); }},
        {"-LOCKFILE:", [&](const QString &rest) { result.lockFile = rest.trimmed(); }},
        {"-STARTCMD:", [&](const QString &rest) { result.startCommand = rest; }},
        {"-STARTPAR:", [&](const QString &rest) { result.startParameters = rest; }},
        {"-MESSAGE:",
            [&](const QString &rest) {
                if (rest.compare(QLatin1String("NO"), Qt::CaseInsensitive) == 0)
                    result.showMessage = false;
            }},
    };
    // Order counts: "-STARTPAR:--FILE" followed by "x" gives "--FILE x", while a later -STARTPAR:
    // replaces what was collected before it.
    for (const QString &argument : arguments) {
        const auto option = std::find_if(std::begin(options), std::end(options), [&](const auto &candidate) {
            return argument.startsWith(QLatin1String(candidate.first), Qt::CaseInsensitive);
        });
        if (option != std::end(options))
            option->second(argument.mid(qsizetype(qstrlen(option->first))));
        else // the start's parameters go on; one that holds a blank must not fall apart there
            result.startParameters += u' ' + platform::joinArguments({argument});
    }
    return result;
}
