#pragma once

#include <QString>

// Numbers as texts: in the user's form (with the separators of his locale), and in the form of received data, which
// names its own. toolkit/core/format_settings.h holds both pairs.

// Of a text in the user's form. A blank one counts as 0; "-" may stand behind.
double UI_StrToFloatDef(const QString &text, double defaultValue);
// The same cut to a whole number; every "." separates thousands, whatever the locale.
int UI_StrToIntEx(const QString &text, int defaultValue);

// Whether received data holds a number.
bool UI_IsValidFloat(const QString &text);

// From received data to the user's form, and back without thousands.
QString UI_ToLocalNumber(const QString &text);
QString UI_ToLocalDecimal(const QString &text); // only the decimal separator
QString UI_ToServerNumber(const QString &text);

// Digits, decimal separator and a sign in front; "0" when no digit is left.
QString UI_StripNonNumeric(const QString &text);

// Exchanges "." and ",".
QString UI_SwapSeparators(const QString &text);

// A number of received data that is written with an exponent, in plain digits instead.
QString UI_ExpandExponent(const QString &text, int decimals);

// How many separators a number shows beside its digits.
int UI_NumDisplayLength(const QString &length, const QString &decimals);
