#pragma once

#include <QString>

// The answer that the host would give to the question what a value stands for, made here for numbers: a grid document
// of one row that tells whether the value is one.
QString UI_BuildHeaderXml(const QString &value);
