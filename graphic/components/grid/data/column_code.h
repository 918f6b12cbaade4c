#pragma once

#include <QString>

// A column's code names its field in the table: "_" and at most 29 characters of the code.

constexpr int FirstDataField = 2; // before it stand the record's key and its mark

inline QString fieldNameOf(const QString &code)
{
    constexpr int Longest = 29;
    return QString(u'_' + code.left(Longest).trimmed());
}

inline QString codeOfField(const QString &fieldName)
{
    return fieldName.startsWith(u'_') ? fieldName.mid(1) : fieldName;
}
