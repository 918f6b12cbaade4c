#pragma once

#include <QString>
#include <QStringList>
#include <stop_token>

namespace platform {

enum class ProgramWindow { Normal, Minimised, Hidden }; // a wish: not every system can pass it on
enum class ProgramPriority { Idle, Normal, High, RealTime };

enum class ProgramAccount {
    Own,
    OwnAtConsole, // this account, but on the screen of the user who sits at the computer: for services
    ConsoleUser // that user's account; a program without full rights starts it with its own
};

struct ProgramStart
{
    QString program; // a path, or a name that the system looks for
    QStringList arguments = {};
    QString folder = {}; // to run in; empty: this program's
    ProgramWindow window = ProgramWindow::Normal;
    ProgramPriority priority = ProgramPriority::Normal;
    ProgramAccount account = ProgramAccount::Own;
    QString outputFile = {}; // replaced by all that the program prints
    bool wait = false; // for its end
    std::stop_token stop = {}; // ends the waiting; the program runs on
    // What is no program but a document is opened with the program that belongs to it, and always waited for.
    bool openDocuments = false;
};

struct ProgramResult
{
    int systemError = 0; // why nothing was started; 0 when it was
    qint64 exitCode = 0; // once it was waited for; ended by a signal: 128 and its number
    qint64 processId = 0;

    explicit operator bool() const { return systemError == 0; }
};

// Starts a program without any shell between: no text in an argument is ever read as a command.
ProgramResult startProgram(const ProgramStart &start);

// The program file of that name in the folder: as written, else in any case, else without ".exe". When there is
// none, the path as written.
QString findProgramFile(const QString &folder, const QString &name);

// Arguments in one text, as settings and requests hold them: blanks divide, quotes keep together, a doubled quote
// between quotes is one, and "\" is like any other character, since folders end with it.
QStringList splitArguments(const QString &text);
QString joinArguments(const QStringList &arguments);

} // namespace platform
