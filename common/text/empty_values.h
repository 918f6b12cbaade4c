#pragma once

#include <QVariant>

// Whether a field holds nothing: no value, a blank text, 0 or no date.
bool UI_Empty(const QVariant &value);
