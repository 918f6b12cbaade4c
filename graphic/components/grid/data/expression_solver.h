#pragma once

#include <QString>

// Where documents write an expression, an apostrophe delimits texts, and one within a text is written twice.
QString expressionOfDocument(QString text);

// Evaluates the expressions of computed columns and attributes: numbers, texts in single quotes, brackets, arithmetic,
// comparisons and words such as AND, NOT, EQ, IN. It works on the text itself, innermost brackets first, and its odd
// results are part of the format: AND binds like a multiplication, so conditions joined by it need their own brackets,
// and texts come back in lower case. Raises an error for a division without remainder by zero and for NOT of a text.
class tExpressionSolver
{
public:
    QString SolveComplexExpression(const QString &expression) const;
};
