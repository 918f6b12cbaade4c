#pragma once

#include <QStringList>

// Inside the solver each operator is one character: "!" not, "&" and, "|" or, "_" minus, "#" not equal, "»" and "«"
// greater and less or equal, "¦" contained in; the others as usual.

// By the order in which they are evaluated.
const QStringList &operatorClasses();
bool isOperator(QChar c);

// Words such as " AND " written as their sign.
QString withOperatorSigns(const QString &text);

struct Operation
{
    QString left;
    QChar sign;
    QString right;

    bool isNumeric() const;
    QString numericResult() const;
    QString textResult() const;
};
