#pragma once

#include "common/card/variables.h"

#include <QList>
#include <QString>

// Documents write variables as NAME(value) NAME(value) …; values may hold brackets in pairs.

struct VariableText
{
    QString name;
    QString value;
};
QList<VariableText> readVariableList(const QString &text);

// Puts them into a store, each name behind the prefix. "*CLEAR" empties the store first.
void addVariables(tMirvalVariables &store, const QString &list, const QString &prefix = QString());

// Variables of the client: into the client's store, or to the host while it keeps them; names beginning "__" always go
// there too.
void addClientVariables(const QString &list);

// The way back: NAME(value) NAME(value), with a blank at the end.
QString variableListOf(const tMirvalVariables &store);
