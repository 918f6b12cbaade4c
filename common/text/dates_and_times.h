#pragma once

#include <QDate>
#include <QString>

// Dates and times of received data have fixed forms, which their object type names: "D8*YYMD" and "D8*DMYY" are eight
// digits, "I12" hhmmss, "I13" hhmm, "I14" seconds, "I11" as it is. The user sees and types those of his locale.

// The server's form of a date; empty for an invalid one.
QString UI_FormatDate(const QString &type, QDate date);

// From the user's form. What is no date stays as it was typed; with "multi" the entries of a ";"-list are converted.
QString UI_DisplayDateToServer(const QString &text, const QString &type, bool multi = false);

// To the user's form, one date or a ";"-list up to its first empty entry. A value that is no date stays as it is and
// sets the error; in a list, a word ends it. "99999999" is the last day of the year 9999.
QString UI_ServerDateToDisplay(const QString &text, const QString &type, bool *error = nullptr);

// What the user typed without separators or century ("150315"), as a whole date where it is one.
QString UI_CompleteDateText(const QString &text);

// Leading zeros are dropped ("09:30" is "93000"), empty when the text is no time.
QString UI_DisplayTimeToServer(const QString &text, const QString &type);

// Short values get their zeros in front, or behind with "padRight" (930 is 00:09:30 or 09:30:00). What is no time
// gives an empty text and sets the error.
QString UI_ServerTimeToDisplay(const QString &text, const QString &type, bool *error = nullptr, bool padRight = false);

// Both kinds by object type; values of other types, and those that are neither date nor time, stay as they are.
QString UI_ToServerValue(const QString &type, const QString &value);
QString UI_ToDisplayValue(const QString &type, const QString &value);

// Now as "2015315_9302": without leading zeros, so neither sortable nor unique.
QString UI_GetTimeStampText();
