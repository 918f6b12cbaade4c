#include "function_string.h"

#include "common/functions/function_groups.h"
#include "common/text/fields.h"

#include <QList>

namespace {

struct Group
{
    QString name;
    QString content;
};

bool isBalanced(const QString &text)
{
    return text.count(QLatin1Char('(')) == text.count(QLatin1Char(')'));
}

// Where the bracket that opens here closes; -1 when it does not.
qsizetype closingOf(const QString &text, qsizetype open)
{
    int depth = 0;
    for (qsizetype at = open; at < text.size(); ++at) {
        if (text.at(at) == QLatin1Char('('))
            ++depth;
        else if (text.at(at) == QLatin1Char(')') && --depth == 0)
            return at;
    }
    return -1;
}

QList<Group> groupsInOrder(const QString &text)
{
    QList<Group> groups;
    for (qsizetype start = 0;;) {
        const qsizetype open = text.indexOf(QLatin1Char('('), start);
        const qsizetype close = open < 0 ? -1 : closingOf(text, open);
        if (close < 0)
            return groups;
        groups.append({text.mid(start, open - start).trimmed(), text.mid(open + 1, close - open - 1)});
        start = close + 1;
    }
}

// For texts whose brackets do not match: each group ends at the next bracket that a blank follows.
QList<Group> groupsByMarker(QString text)
{
    if (text.endsWith(QLatin1Char(')')))
        text += QLatin1Char(' ');
    QList<Group> groups;
    for (const char *name : {"F", "1", "2", "3", "4", "5", "6", "P", "G", "W"}) {
        const QString marker = QLatin1String(name) + QLatin1Char('(');
        const qsizetype at = text.indexOf(marker);
        if (at < 0)
            continue;
        const qsizetype from = at + marker.size();
        const qsizetype end = text.indexOf(QLatin1String(") "), from);
        groups.append({QLatin1String(name), text.mid(from, end < 0 ? -1 : end - from).trimmed()});
    }
    return groups;
}

void store(const Group &group, TRecF &record)
{
    const auto field = [&](int n) { return UI_ExtractString(group.content, n, QLatin1Char(';')); };
    if (group.name == QLatin1String("F")) {
        record.Programma = field(1);
        record.Funzione = field(2);
        record.Metodo = field(3);
    } else if (group.name == QLatin1String("P")) {
        record.Parametro = group.content;
    } else if (group.name == QLatin1String("G")) {
        record.G = group.content;
    } else if (group.name == QLatin1String("W")) {
        record.Wait = group.content;
    } else if (group.name.size() == 1 && group.name >= QLatin1String("1") && group.name <= QLatin1String("6")) {
        ObjectKey &object = record.objects[size_t(group.name.toInt() - 1)];
        object.type = field(1);
        object.parameter = field(2);
        object.code = field(3);
    }
}

} // namespace

TRecF ParseFunzione(const QString &function)
{
    TRecF record;
    for (const Group &group : isBalanced(function) ? groupsInOrder(function) : groupsByMarker(function))
        store(group, record);
    record.Input = GetFunctionKeyValue(function, QStringLiteral("INPUT"));
    record.SG = GetFunctionKeyValue(function, QStringLiteral("SG"));
    return record;
}
