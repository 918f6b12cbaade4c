#include "expression_solver.h"

#include "common/messages/message_service.h"
#include "expression_operators.h"

#include <array>

namespace {

const QString Quote = QStringLiteral("&apos;"); // around whole operands of computed columns

constexpr int MostPasses = 199;

// The "-" between two operands becomes "_", so that signs stay with their numbers.
void markSubtractions(QString &text)
{
    static const QString beforeSign = QStringLiteral(" ;(+_*/");
    for (qsizetype at = 1; at < text.size(); ++at) {
        if (text.at(at) == QLatin1Char('-') && !beforeSign.contains(text.at(at - 1)))
            text[at] = QLatin1Char('_');
    }
}

// The strong quotes count only where the expression begins with one.
void dropLateQuotes(QString &text)
{
    const qsizetype first = text.indexOf(Quote);
    for (qsizetype at = 0; at < first; ++at) {
        if (text.at(at) != QLatin1Char(' ') && text.at(at) != QLatin1Char('(')) {
            text.remove(Quote, Qt::CaseInsensitive);
            return;
        }
    }
}

// Content of the innermost brackets; those inside strong quotes do not count.
QString innermostGroup(QString text)
{
    for (;;) {
        qsizetype open = -1, close = -1;
        int depth = 0;
        bool quoted = false;
        for (qsizetype at = 0; at < text.size() && close < 0; ++at) {
            if (QStringView(text).mid(at).startsWith(Quote)) {
                quoted = !quoted;
                at += Quote.size() - 1;
            } else if (!quoted && text.at(at) == QLatin1Char('(')) {
                if (depth++ == 0)
                    open = at;
            } else if (!quoted && text.at(at) == QLatin1Char(')') && depth > 0 && --depth == 0) {
                close = at;
            }
        }
        if (close < 0)
            return text;
        text = text.mid(open + 1, close - open - 1);
    }
}

void replaceFirst(QString &text, const QString &before, const QString &after)
{
    const qsizetype at = text.indexOf(before);
    if (at >= 0)
        text.replace(at, before.size(), after);
}

// One operation inside a group: its result takes the place of its text.
void evaluate(QString &group, const Operation &operation)
{
    const QString text = operation.left + operation.sign + operation.right;
    if (operation.isNumeric())
        replaceFirst(group, text, operation.numericResult());
    else
        group.replace(text, operation.textResult());
}

// The operand on one side of a place, up to the next operator outside quotes.
QString operandBefore(const QString &group, qsizetype place)
{
    bool quoted = false;
    qsizetype from = place;
    for (; from > 0; --from) {
        const QChar c = group.at(from - 1);
        if (c == QLatin1Char('\''))
            quoted = !quoted;
        else if (!quoted && isOperator(c))
            break;
    }
    return group.mid(from, place - from);
}

QString operandBehind(const QString &group, qsizetype place)
{
    bool quoted = false;
    qsizetype to = place + 1;
    for (; to < group.size(); ++to) {
        const QChar c = group.at(to);
        if (c == QLatin1Char('\''))
            quoted = !quoted;
        else if (!quoted && isOperator(c))
            break;
    }
    return group.mid(place + 1, to - place - 1);
}

qsizetype findOperator(const QString &group, const QString &operators)
{
    bool quoted = false;
    for (qsizetype at = 0; at < group.size(); ++at) {
        if (group.at(at) == QLatin1Char('\''))
            quoted = !quoted;
        else if (!quoted && operators.contains(group.at(at)))
            return at;
    }
    return -1;
}

QString solvePlainGroup(QString group)
{
    group = withOperatorSigns(group);
    for (const QString &operators : operatorClasses()) {
        // Each step takes an operator away; a result that brings one along must not keep this going.
        int steps = int(group.size());
        for (qsizetype at = findOperator(group, operators); at >= 0 && steps-- > 0;
             at = findOperator(group, operators)) {
            const QChar sign = group.at(at);
            const QString left = sign == QLatin1Char('!') ? QString() : operandBefore(group, at);
            evaluate(group, {left, sign, operandBehind(group, at)});
        }
    }
    return group;
}

// 'A' op 'B' in strong quotes, one triple after the other; whatever stands between them stays.
QString solveQuotedGroup(QString group)
{
    const QStringList parts = group.split(Quote);
    QChar sign;
    for (qsizetype i = 1; i + 2 < parts.size(); i += 4) {
        const QString word = withOperatorSigns(parts.at(i + 1)).trimmed();
        if (!word.isEmpty())
            sign = word.at(0);
        const QString quoted = Quote + parts.at(i) + Quote + parts.at(i + 1) + Quote + parts.at(i + 2) + Quote;
        const Operation operation{parts.at(i), sign, parts.at(i + 2)};
        replaceFirst(group, quoted, operation.left + sign + operation.right);
        evaluate(group, operation);
    }
    return group;
}

} // namespace

// For the solver the delimiter is a character of its own.
QString expressionOfDocument(QString text)
{
    const QChar marker(0xE000);
    return text.replace(QLatin1String("''"), marker)
        .replace(QLatin1Char('\''), QLatin1String("&apos;"))
        .replace(marker, QLatin1Char('\''));
}

QString tExpressionSolver::SolveComplexExpression(const QString &expression) const
{
    QString text = QLatin1Char('(') + QString(expression).remove(QLatin1String("\r\n")) + QLatin1Char(')');
    text = text.toLower();
    dropLateQuotes(text);
    markSubtractions(text);

    QString result; // an empty pair of brackets stands for the group before it
    for (int pass = 0; pass < MostPasses; ++pass) {
        const QString group = text == QLatin1String("()") ? QString() : innermostGroup(text);
        if (!group.isEmpty())
            result = group.contains(Quote) ? solveQuotedGroup(group) : solvePlainGroup(group);
        text.replace(QLatin1Char('(') + group + QLatin1Char(')'), result);
        if (!text.contains(QLatin1Char('(')))
            return text;
    }
    UI_ShowMessage(QStringLiteral("Warning: Loop detected on Expression Resolution"));
    return text;
}
