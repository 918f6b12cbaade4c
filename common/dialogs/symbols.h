#pragma once

#include <QPixmap>

// "information", "warning" or "error": what a dialog shows beside its text.
QPixmap dialogSymbol(const char *name);
