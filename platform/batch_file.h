#pragma once

#include "program_start.h"

// Files of commands for the system's command processor, written by one of our programs.
namespace platform::BatchFile {

// A word that the command processor takes as it is, whatever it holds. Plain ones stay as they are.
QString word(const QString &text);

// Runs the file in its own folder, with its output where this program's goes, and waits for its end.
ProgramResult run(const QString &path);

} // namespace platform::BatchFile
