/*
 * Reads and rewrites the header of a function, the text between "F(" and the closing bracket,
 * whose parts are separated by semicolons. The questions about menu functions all rest on these
 * parts, counted from one, and compare them with case. Nothing is stored here.
 */
#include "menu_functions.h"

#include "common/text/encoding_info.h"
#include "common/text/fields.h"
#include "graphic_session.h"

namespace {

const QString TextMark = QStringLiteral("DLP.");

QString headerOf(const QString &function)
{
    return UI_GetStringBetween(function, QStringLiteral("F("), QStringLiteral(")"));
}

QString methodOf(const QString &function)
{
    return UI_ExtractString(headerOf(function), 3, QLatin1Char(';'));
}

} // namespace

bool IsMenuFunction(const QString &function)
{
    const QString header = headerOf(function);
    return UI_ExtractString(header, 1, QLatin1Char(';')) == QLatin1String("INT")
        && UI_ExtractString(header, 2, QLatin1Char(';')) == QLatin1String("JA_00_12");
}

bool IsGenericMenuFunction(const QString &function)
{
    const QString method = methodOf(function);
    // The mark is skipped before three letters are compared, so "DLP.GEN" and "GEN" both count.
    return IsMenuFunction(function)
        && method.mid(method.startsWith(TextMark) ? TextMark.size() : 0, 3) == QLatin1String("GEN");
}

bool IsBuiltInMenuExec(const QString &exec, const QString &section)
{
    return GraphicSession::current().modes.alternativeMenuBar
        ? section.startsWith(encodingInfo().Dollaro + QStringLiteral("SEZ"))
        : IsMenuFunction(exec);
}

QString GetMenuTextKey(const QString &function)
{
    const QString method = methodOf(function);
    // A method without the mark has no text key: "BCK" gives "*" alone.
    const bool hasText = IsMenuFunction(function) && method.startsWith(TextMark);
    return QLatin1Char('*') + (hasText ? method.mid(TextMark.size()) : QString());
}

bool IsNextCode(const QString &code)
{
    return code == QLatin1String("*NEXT");
}

bool IsFilterOrExtraCode(const QString &code)
{
    return code == QLatin1String("*FILTER") || code == QLatin1String("*EXTRA");
}

QString ReplaceFunctionHeader(
    const QString &function, const QString &component, const QString &service, const QString &method)
{
    const qsizetype start = function.indexOf(QLatin1String("F("));
    const qsizetype end = function.indexOf(QLatin1Char(')'), start);
    // Without a complete header the function goes back unchanged.
    if (start < 0 || end < 0)
        return function;
    const QString header = headerOf(function);
    const auto part = [&header](int number, const QString &given) {
        // Empty means "keep the old part", so a part cannot be cleared this way.
        return given.isEmpty() ? UI_ExtractString(header, number, QLatin1Char(';')) : given;
    };
    // The "F(" and everything from the closing bracket on are kept: "F(INT;JA_00_12;GEN) 1(A)"
    // with the method "BCK" becomes "F(INT;JA_00_12;BCK) 1(A)". A fourth part of the header would
    // be dropped.
    return function.left(start + 2) + part(1, component) + QLatin1Char(';') + part(2, service) + QLatin1Char(';')
        + part(3, method) + function.mid(end);
}
