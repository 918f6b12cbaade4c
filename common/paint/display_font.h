#pragma once

#include "colours.h"

#include <QFont>

// A font as documents and setups describe it: with its colour, and with "not said" for name and size.
struct DisplayFont
{
    QString name = {}; // empty: the program's font
    int size = 0; // in points; 0: the program's size
    bool bold = false;
    bool italic = false;
    bool underline = false;
    BgrColour colour = WindowTextColour;

    QFont toQFont() const;

    friend bool operator==(const DisplayFont &, const DisplayFont &) = default;
};
