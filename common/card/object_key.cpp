/*
 * Converts an object key between its fields and the texts in which it is stored, handed to events
 * or dragged.
 */
#include "object_key.h"

#include "common/text/fields.h"

ObjectKey ObjectKey::fromText(const QString &text)
{
    // Fields count from 1: "CN;CLI;0001" gives type "CN", parameter "CLI" and code "0001", while
    // text and function stay empty.
    const auto field = [&text](int index) { return UI_ExtractString(text, index, QLatin1Char(';')); };
    return {.type = field(1), .parameter = field(2), .code = field(3)};
}

QString ObjectKey::toText() const
{
    return type + u';' + parameter + u';' + code;
}

bool ObjectKey::isBlank() const
{
    return QString(type + parameter + code).trimmed().isEmpty();
}

QStringList ObjectKey::eventLines() const
{
    // These four lines are present even when their values are empty; only "Fu=" can be missing.
    QStringList lines{QStringLiteral("T1=") + type, QStringLiteral("P1=") + parameter, QStringLiteral("K1=") + code,
        QStringLiteral("Tx=") + text};
    if (!function.trimmed().isEmpty())
        lines += QStringLiteral("Fu=") + function.trimmed();
    return lines;
}

QString ObjectKey::dropText() const
{
    // One call of arg with all four values fills the places in a single pass, so a "%1" inside a
    // value is not replaced.
    return QStringLiteral("TIP.1=%1|PAR.1=%2|COD.1=%3|DES.1=%4|").arg(type, parameter, code, text);
}
