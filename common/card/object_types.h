#pragma once

#include <QString>

// Values of cards and screens carry the code of an object type: "NR" a number, "D8*YYMD" a date, "I12" a time,
// "J1PATHFILE" a file, "J4IMG" a picture … Codes are compared exactly; lengths are the texts of the documents.

bool UI_IsNumericType(const QString &type);
bool UI_IsDateType(const QString &type);
bool UI_IsTimeType(const QString &type);
bool UI_IsA8Type(const QString &type); // time stamps
bool UI_IsJ4Type(const QString &type); // shown as pictures
bool UI_IsNotJType(const QString &type);
// Coded values that fit into one line.
bool UI_IsTextType(const QString &type, const QString &length);

// Texts that need an editor of several lines.
bool UI_IsLongTextType(const QString &type, const QString &length);
bool UI_IsLongJ1Type(const QString &type, const QString &length);
bool UI_IsLongJ6Type(const QString &type, const QString &length);

// The type of a table's field that holds such values: "FLOAT", "BLOB", "MEMO" or "VARCHAR(n)".
QString UI_GetSqlFieldType(const QString &type, const QString &length);

// Typed texts that ask for a search begin with one of ? ! + / :
bool UI_IsSearchRequest(const QString &text);

// An object behind three letters that say what is wanted of it: "IMG:J1;PATHFILE;a.png".
bool UI_IsPrefixedObject(const QString &text);
