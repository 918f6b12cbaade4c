#pragma once

#include <QString>

// Functions that menus and button bars build in themselves: "F(INT;JA_00_12;DLP.BCK)". The method is a code, or "DLP."
// and the key of the entry's text.

bool IsMenuFunction(const QString &function);
bool IsGenericMenuFunction(const QString &function); // stands for whatever the section can do
// Whether an entry is one of them; menus in the alternative mode know them by their section instead.
bool IsBuiltInMenuExec(const QString &exec, const QString &section);
QString GetMenuTextKey(const QString &function); // "*BCK"; "*" alone for all others

bool IsNextCode(const QString &code);
bool IsFilterOrExtraCode(const QString &code);

// The function with other parts in its header, as far as they are given.
QString ReplaceFunctionHeader(
    const QString &function, const QString &component, const QString &service, const QString &method);
