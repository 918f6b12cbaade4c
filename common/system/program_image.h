#pragma once

#include <QByteArray>
#include <QString>

// The first resource of a type (by its number) that a program or library for Windows carries; empty for other files.
QByteArray resourceOfProgram(const QString &path, int type);
