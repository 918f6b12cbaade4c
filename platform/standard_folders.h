#pragma once

#include <QString>

namespace platform::StandardFolders {

// The folders that the system gives to a user and to programs, without a separator at their end. The environment
// variable KORVO_FOLDERS names one folder that then holds them all: tests run there.

QString applicationData(); // of this user
QString commonApplicationData(); // of the machine, for services

// The folder of the running program.
QString program();

// A temporary folder that only this user can enter and that all his programs share. Raises
// std::runtime_error when another user has taken its place.
QString temporary();

} // namespace platform::StandardFolders
