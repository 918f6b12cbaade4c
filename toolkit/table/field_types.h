#pragma once

#include <QByteArray>
#include <QDate>
#include <QString>
#include <QVariant>

namespace toolkit {

enum class FieldType {
    AutoIncrement, // the record's key: counts up and is never used again
    Boolean,
    Float,
    String,
    Date,
    Memo,
    Blob,
};

struct FieldDefinition
{
    QString name;
    FieldType type = FieldType::String;
    int size = 0; // what editors let the user type; longer texts are kept whole
};

// The bytes in which the table keeps a value: texts in UTF-8, numbers as a double, dates as year-month-day.
// No bytes mean null: an empty text is the same as none.
QByteArray cellOf(FieldType type, const QVariant &value);
QVariant cellValue(FieldType type, QByteArrayView cell);

// A number, or the day number of a date; not-a-number for null and for what is neither.
double cellNumber(FieldType type, QByteArrayView cell);

// The text that an editor starts with, and the value of what was typed; raises when it is none of this type.
QString cellText(FieldType type, QByteArrayView cell);
QByteArray cellOfText(FieldType type, const QString &text);

// What a text says in the user's notation: not-a-number, or an invalid date, when it says something else.
double numberOfText(const QString &text);
QDate dateOfText(const QString &text);

} // namespace toolkit
