#pragma once

#include <QMimeData>
#include <QString>

// The files that were dropped on a window, as functions of the host take them: "*FILE(path|path) *FILENAME(name|name)".
QString GetDroppedFileNames(const QMimeData &dropped);
