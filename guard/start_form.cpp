/*
 * Watches a group of processes and, when one of them is missing, ends the others and starts the
 * given command. A timer calls check() at intervals; a vanished lock file means an orderly end and
 * stops the guard quietly. Otherwise the path runs from findDead() through the warning to
 * endAndRestart(), and then to finish(). The lock file is looked at again before each step with
 * consequences, since the client may end at any moment.
 */
#include "start_form.h"

#include "common/log/log_writer.h"
#include "common/messages/message_service.h"
#include "platform/native_path.h"
#include "platform/program_start.h"

#include <QCoreApplication>
#include <QFile>

// Outside the nameless namespace, where the resource's initialiser would not be found.
static QIcon guardIcon()
{
    Q_INIT_RESOURCE(guard_icons);
    return QIcon(QStringLiteral(":/guard/guard"));
}

namespace {

constexpr int CheckEvery = 500; // ms

void logEvent(const QString &event, const QString &details = {})
{
    WriteLogLine({.recordType = QStringLiteral("RGLOG"), .description = event, .data = details});
}

void logFailed(const QString &event, const std::vector<ProcessWatch::Watched> &processes)
{
    for (const ProcessWatch::Watched &process : processes)
        logEvent(event, QStringLiteral("%1 non riuscito").arg(process.id));
}

toolkit::MenuItem::Pointer menuWithClose(std::function<void()> close)
{
    auto menu = std::make_shared<toolkit::MenuItem>();
    menu->add(QStringLiteral("Close Mirval ContinuityGuard"))->onClick = [close = std::move(close)](
                                                                             toolkit::MenuItem &) { close(); };
    return menu;
}

} // namespace

// The first argument is the program's own name, which would otherwise end up among the start
// parameters. The menu's callback holds this object, so the object must stay where it is while the
// icon exists.
TStartForm::TStartForm(const QStringList &commandLine)
    : m_arguments(GuardArguments::read(commandLine.mid(1)))
    , m_icon(guardIcon(), QStringLiteral("Mirval ContinuityGuard Version 1.4"), menuWithClose([this] { finish(); }))
{
    logEvent(QStringLiteral("ParamStr"), commandLine.join(u' '));
    m_processes.add(QStringLiteral("JAVA"), m_arguments.java);
    m_processes.add(QStringLiteral("KORTRAY"), m_arguments.kortray);
    m_processes.add(QStringLiteral("KORUICLT"), m_arguments.koruiclt);
    // With all three numbers 0 there is nothing to watch. The quit() in finish() has no effect
    // before the event loop runs, so main() asks isWatching() instead.
    if (m_processes.isEmpty()) {
        finish();
        return;
    }

    const QString &command = m_arguments.startCommand, &parameters = m_arguments.startParameters;
    logEvent(QStringLiteral("START"));
    logEvent(QStringLiteral("Riga Comando:"), command + QStringLiteral(" Parametri: ") + parameters);
    logEvent(QStringLiteral("INITSTRING"),
        QStringLiteral("JAVA: %1 KORTRAY: %2 KORUICLT: %3 Command: ")
                .arg(m_arguments.java)
                .arg(m_arguments.kortray)
                .arg(m_arguments.koruiclt)
            + command + u' ' + parameters);

    // One shot at a time: check() starts the timer again itself when all is well. While a warning
    // is on the screen no second check can begin and warn again.
    m_timer.setSingleShot(true);
    QObject::connect(&m_timer, &QTimer::timeout, &m_timer, [this] { check(); });
    m_timer.start(CheckEvery);
}

void TStartForm::check()
{
    if (lockFileIsGone())
        return finish();
    const std::vector<ProcessWatch::Watched> dead = m_processes.findDead();
    if (dead.empty())
        return m_timer.start(CheckEvery);
    logFailed(QStringLiteral("FIND"), dead);
    // The lock file may have gone since the test at the top, and then there is nothing to warn
    // about.
    if (!lockFileIsGone() && m_arguments.showMessage)
        warnUser();
    // The client may have ended in order while the message stood there, or the user has closed the guard.
    if (!m_watching)
        return;
    // The warning can stand for a long time, so the file is tested once more before anything is
    // ended.
    if (!lockFileIsGone())
        endAndRestart(dead);
    // Reached after a restart as well: this guard does not watch the new processes, whose numbers
    // it does not know.
    finish();
}

bool TStartForm::lockFileIsGone() const
{
    // Without a lock file on the command line this is false for good, and only a missing process
    // or the menu ends the watch.
    return !m_arguments.lockFile.isEmpty() && !QFile::exists(m_arguments.lockFile);
}

void TStartForm::warnUser() const
{
    const QString &command = m_arguments.startCommand;
    // The text promises a restart only when a start command is given, by the same condition as in
    // endAndRestart().
    UI_ShowMessage(command.isEmpty()
            ? QStringLiteral("ATTENZIONE: E' stato rilevato un problema. L'applicazione verrà chiusa.")
            : QStringLiteral("ATTENZIONE: E' stato rilevato un malfunzionamento. L'applicazione ") + command + u' '
                + m_arguments.startParameters + QStringLiteral(" verrà riavviata."));
}

void TStartForm::endAndRestart(const std::vector<ProcessWatch::Watched> &dead)
{
    QString names;
    for (const ProcessWatch::Watched &process : dead)
        names += process.name + u' ';
    logEvent(QStringLiteral("NOT FOUND"), names);
    // endAll() also returns the processes that were dead already, so those appear under KILL in
    // the log too.
    logFailed(QStringLiteral("KILL"), m_processes.endAll());
    if (!m_arguments.startCommand.isEmpty())
        restart();
    if (!m_arguments.lockFile.isEmpty())
        QFile::remove(m_arguments.lockFile);
}

void TStartForm::restart() const
{
    logEvent(QStringLiteral("RESTART"), m_arguments.startCommand);
    QString program = m_arguments.startCommand.trimmed();
    if (program.contains(u'/') || program.contains(u'\\')) // a bare name is looked up by the system
        program = platform::NativePath::toNative(program);
    // Splitting undoes the joining in GuardArguments::read(), so an argument that holds a blank
    // arrives in one piece.
    const platform::ProgramResult started = platform::startProgram({.program = program,
        .arguments = platform::splitArguments(m_arguments.startParameters),
        .openDocuments = true});
    if (!started)
        logEvent(QStringLiteral("RESTART"), m_arguments.startCommand + QStringLiteral(" non riuscito"));
}

void TStartForm::finish()
{
    // check() reads this after its warning: if the user closes the guard from the menu meanwhile,
    // nothing is ended or restarted.
    m_watching = false;
    m_timer.stop();
    logEvent(QStringLiteral("STOP"));
    QCoreApplication::quit();
}
