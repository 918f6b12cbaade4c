#pragma once

#include <QByteArray>
#include <QString>

// Texts in the code pages of hosts, by Windows number; 65001 is UTF-8, and 0 the page that is set for the host link
// (tEncInfo::CpXml).

QString UI_CodePageToString(const QByteArray &bytes, int codePage = 0);

// A character that the page does not have becomes its letter without accent, else "?".
QByteArray UI_StringToCodePage(const QString &text, int codePage = 0);

// As messages to the host travel: without blanks and control characters at the end, except in UTF-8.
QByteArray UI_StringToBytes(const QString &text, int codePage = 0);
