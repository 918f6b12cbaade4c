#pragma once

#include <QString>
#include <QStringList>

// Calls to the host and setups of components are texts of groups, a key directly followed by its value in brackets:
//   F(EXB;X;Y) 1(;;) INPUT(A(B) C)
// Brackets inside quotes do not count, and nothing counts inside a free text, which the user typed: it stands between
// "_$_STXT_$_" and "_$_ETXT_$_".

// The value of a group, free texts with their marks. Only groups at the top count; keys ignore case. Empty without it.
QString GetFunctionKeyValue(const QString &function, const QString &key);

// Replaces the value, or adds the group at the end.
QString SetFunctionKeyValue(const QString &function, const QString &key, const QString &value);

// Puts "_$_FREETEXT0_$_" … in place of the free texts and adds them to the list. Whether there were any.
bool UI_ProtectFreeText(QStringList &list, QString &text);
QString UI_RestoreFreeText(const QStringList &list, const QString &text);
