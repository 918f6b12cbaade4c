/*
 * Sorts type codes into kinds, mostly by how they begin, and derives database field types from
 * them. The long text tests also need the length, which arrives as text; one that is no number
 * counts as 0 and is never long. UI_IsTextType and UI_GetSqlFieldType build on the smaller tests,
 * so a change to one of those reaches them too.
 */
#include "object_types.h"

#include <algorithm>
#include <initializer_list>

namespace {

bool startsWithAny(const QString &type, std::initializer_list<const char *> beginnings)
{
    return std::any_of(beginnings.begin(), beginnings.end(),
        [&type](const char *beginning) { return type.startsWith(QLatin1String(beginning)); });
}

bool isAnyOf(const QString &type, std::initializer_list<const char *> codes)
{
    return std::any_of(codes.begin(), codes.end(), [&type](const char *code) { return type == QLatin1String(code); });
}

} // namespace

bool UI_IsNumericType(const QString &type)
{
    // "I2" followed by "D" is left out, while "I2" alone is numeric, since mid then gives an empty
    // text.
    return startsWithAny(type, {"NR", "NP"}) || (type.startsWith(QLatin1String("I2")) && type.mid(2, 1) != u"D");
}

bool UI_IsDateType(const QString &type)
{
    return isAnyOf(type, {"D8*DMYY", "D8*YYMD"});
}

bool UI_IsTimeType(const QString &type)
{
    return type.startsWith(QLatin1String("I1"));
}

bool UI_IsA8Type(const QString &type)
{
    return type == QLatin1String("A8");
}

bool UI_IsJ4Type(const QString &type)
{
    return type.startsWith(QLatin1String("J4")) || type == QLatin1String("VOCOD_VER");
}

bool UI_IsNotJType(const QString &type)
{
    return !startsWithAny(type, {"J1", "J2", "J4", "J5"});
}

bool UI_IsTextType(const QString &type, const QString &length)
{
    // A type beginning with "J" is refused whatever its length, and so is an empty type.
    return !type.isEmpty() && !type.startsWith(u'J') && type != QLatin1String("V2SI/NO") && !UI_IsNumericType(type)
        && !UI_IsTimeType(type) && !UI_IsLongTextType(type, length);
}

bool UI_IsLongTextType(const QString &type, const QString &length)
{
    return UI_IsLongJ1Type(type, length) || UI_IsLongJ6Type(type, length) || (type.isEmpty() && length.toInt() > 256);
}

bool UI_IsLongJ1Type(const QString &type, const QString &length)
{
    const int characters = length.toInt();
    // The special cases must come before the general one, as they begin with "J1" too. At length
    // 300 "J1STR" is long and "J1PATHFILE" is not, while another "J1" type is long from 257 on.
    if (type.startsWith(QLatin1String("J1STR")))
        return characters > 100;
    if (isAnyOf(type, {"J1PATHFILE", "J1PATHDIR"}))
        return characters > 512;
    return startsWithAny(type, {"J1", "J5"}) && characters > 256;
}

bool UI_IsLongJ6Type(const QString &type, const QString &length)
{
    return startsWithAny(type, {"J6", "J7"}) && length.toInt() > 512;
}

QString UI_GetSqlFieldType(const QString &type, const QString &length)
{
    if (UI_IsNumericType(type))
        return QStringLiteral("FLOAT");
    // These must be caught before the test below, which would make the J4 types MEMO, and
    // "J1STR_OPZ" as well when longer than 100.
    if (isAnyOf(type, {"J4IMG", "J4ICO", "J4BTN", "J1STR_OPZ"}))
        return QStringLiteral("BLOB");
    if (UI_IsLongTextType(type, length) || UI_IsJ4Type(type))
        return QStringLiteral("MEMO");
    // What remains is short text: an empty type with length "35" becomes "VARCHAR(35)".
    return QStringLiteral("VARCHAR(") + length + u')';
}

bool UI_IsSearchRequest(const QString &text)
{
    // The check for an empty text must come first, because front() needs at least one character.
    return !text.isEmpty() && QStringLiteral("?!+/:").contains(text.front());
}

bool UI_IsPrefixedObject(const QString &text)
{
    // The size is tested first so that at(3) stays within the text. "IMG:J1;X" passes, while
    // "J1;X" is too short to have a ":" in fourth place after a prefix.
    return text.size() > 3 && text.at(3) == u':' && text.contains(u';');
}
