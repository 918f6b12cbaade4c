#pragma once

#include <QString>
#include <QStringList>

// Messages, object codes and setups are texts cut into fields by a character. Fields and positions count from 1.

// The field of that number, or all from there on; empty when there are fewer.
QString UI_ExtractString(const QString &text, int index, QChar separator, bool toEnd = false);

// The entries of a list that ends at its first empty one, as most lists of the host do. Where entries may be empty
// take QString::split.
QStringList entriesUntilEmpty(const QString &list, QChar separator);

// All fields with their line breaks and tabs as references (UI_XmlEscape), filled up with empty ones.
QStringList UI_SplitToStrings(const QString &text, QChar separator, int minCount = 0);

// The text behind the first "open" up to the next "close". Without a closing text: the rest, or nothing.
QString UI_ExtractStringBetween(const QString &text, const QString &open, const QString &close, bool toEnd);
QString UI_GetStringBetween(const QString &text, const QString &open, const QString &close); // or the rest

// The same for brackets: pairs inside stay. Tells the place of the opening one, 0 when there is none.
QString UI_GetStringBetween2(const QString &text, QChar open, QChar close, int *openPosition = nullptr);

// Where the text stands for the n-th time, without overlaps; 0 when it does not.
int UI_GetPosIndex(const QString &text, const QString &part, int count);

// Whether the item followed by the separator stands in the list. Finds "B;" in "AB;" too: callers know their codes.
bool UI_ListContains(const QString &item, const QString &list, QChar separator);
