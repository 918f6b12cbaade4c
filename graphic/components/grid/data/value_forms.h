#pragma once

#include <QString>
#include <QVariant>

// How the values of a column are kept, by the type of object that it holds. Received data has forms of its own; a table
// keeps numbers as numbers, dates as the digits of the server, and everything else as texts.
enum class ValueForm {
    Number,
    Date,
    DayText, // "A8": a date that the server keeps in another type
    Time,
    YesNo,
    Picture, // the code of an object whose picture is shown
    CodeWithIcon,
    LongText,
    Text,
};

ValueForm valueFormOf(const QString &type, const QString &length);

// Larger numbers stand for an overflow of the host, and are shown as a mark.
constexpr double LargestNumber = 922337203670000.0;
inline const QString OverflowMark = QStringLiteral("---");
bool isOverflow(double number);

struct StoredValue
{
    QVariant value;
    bool isBad = false; // it could not be read, and "value" stands in for it
    int decimals = 0; // written, without zeros at the end
};

// The value as the table keeps it, from the form of received data.
StoredValue storedValue(ValueForm form, const QString &type, const QString &text);
