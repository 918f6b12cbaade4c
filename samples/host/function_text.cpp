/*
 * Splits a function's text into program, service and method from its F group, and objects from its
 * numbered groups.
 */
#include "function_text.h"

#include <QRegularExpression>

FunctionText::FunctionText(const QString &text)
{
    // Groups such as P(…) and K(…) match neither alternative and are passed over; a repeated
    // number replaces the earlier object.
    static const QRegularExpression group(QStringLiteral("(?:^|[ )])(F|[1-9])\\(([^()]*)\\)"));
    for (auto match = group.globalMatch(text); match.hasNext();) {
        const QRegularExpressionMatch found = match.next();
        const QStringList parts = found.captured(2).split(QLatin1Char(';'));
        if (found.captured(1) == QLatin1String("F")) {
            program = parts.value(0);
            service = parts.value(1);
            method = parts.value(2);
        } else {
            objects.insert(found.captured(1).toInt(), {parts.value(0), parts.value(1), parts.value(2)});
        }
    }
}
