#pragma once

#include <QObject>

// The first object inside the owner whose name is this one, blanks at its ends and the case of letters aside; each
// child is searched before the next one. None when there is none.
QObject *UI_FindComponentByName(const QObject *owner, const QString &name);
