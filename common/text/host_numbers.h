#pragma once

#include <QString>

// Numbers in the fixed-width fields of host records: digits only, with the decimal separator left out.

enum class FixedNumber { Unsigned, Signed }; // a signed one ends with "+" or "-"

// Length counts the decimals too: 12.5 with length 6 and 2 decimals is "001250".
QString UI_FormatFixedNumber(double value, int length, int decimals, FixedNumber form);

// A zoned number tells by its last character that it is negative: "12J" is -121. The way back takes a number with its
// sign behind.
QString UI_DecodeZonedNumber(const QString &text);
QString UI_EncodeZonedNumber(const QString &numberWithSign);
