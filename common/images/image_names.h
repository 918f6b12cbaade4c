#pragma once

#include <QString>

// How object codes become names of picture files, cache entries and library resources.

// A text as part of a file name: what cannot stand there becomes "-", points and blanks too unless they are admitted.
QString UI_NormalizeStringForFileSystemInt(const QString &text, bool admitPoint, bool admitSpace);
QString UI_NormalizeStringForFileSystem(const QString &text, bool admitPoint);

// Codes such as "CON" and "LPT1" cannot name a file on Windows: their icons are stored under "CON-CON".
void NormalizzaCodicePerNomiRiservati(QString &code);

// The resource name of a code in the icon library.
QString UI_ConvertforDLL(const QString &text);

// Where the last part of a path begins, whichever separator stands before it.
qsizetype fileNameStart(const QString &path);

// The ending of a file in capitals and without its point.
QString extensionOf(const QString &fileName);
