/*
 * Translates between the host's names of function keys and Windows key codes. Names are looked up
 * in a table built on first use; the way back is computed for F1 to F24 and searched in namedKeys
 * for the rest. The two ways are not mirror images: several names lead to one code, but a code
 * gives one name.
 */
#include "function_keys.h"

#include <QHash>

namespace {

// The codes of F1 to F24 follow each other, so F24 is 112 + 23 = 135. F27 stands apart and needs
// its own case.
constexpr int F1 = 112;
constexpr int F27 = 138;

// The first name of a key is the one that is sent.
const struct
{
    int key;
    const char *name;
} namedKeys[] = {
    {13, "*ENTER"},
    {33, "*PGUP"},
    {34, "*NEXT"},
    {34, "*PGDWN"},
    {124, "*FILTER"},
    {125, "*SCHEMA"},
    {133, "*END"},
    {F27, "*MNU"},
};

QHash<QString, int> allNames()
{
    QHash<QString, int> names;
    // Number 5 gives *F5, *F05 and CF05; CF5 is not known.
    const auto addNumber = [&names](int number, int key) {
        const QString twoDigits = QString::number(number).rightJustified(2, u'0');
        names.insert(QStringLiteral("*F") + QString::number(number), key);
        names.insert(QStringLiteral("*F") + twoDigits, key);
        names.insert(QStringLiteral("CF") + twoDigits, key);
    };
    for (int number = 1; number <= 24; ++number)
        addNumber(number, F1 + number - 1);
    addNumber(27, F27);
    for (const auto &named : namedKeys)
        names.insert(QLatin1String(named.name), named.key);
    return names;
}

} // namespace

int UI_FunctionKeyToVK(const QString &name)
{
    static const QHash<QString, int> names = allNames();
    // Names in the table are upper case, so any case is accepted. An unknown name gives the
    // default value, 0.
    return names.value(name.toUpper());
}

QString UI_VKToFunctionKey(int key)
{
    // Asked before the names: 124 is sent as *F13 although *FILTER is read as 124 too.
    if (UI_IsFunctionKey(key))
        return QStringLiteral("*F") + QString::number(key - F1 + 1);
    if (key == F27)
        return QStringLiteral("*F27");
    // The first match wins: 34 is sent as *NEXT, while *PGDWN is only understood.
    for (const auto &named : namedKeys) {
        if (named.key == key)
            return QLatin1String(named.name);
    }
    return {};
}
