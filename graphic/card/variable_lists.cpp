#include "variable_lists.h"

#include "common/card/host_variables.h"
#include "graphic_session.h"

namespace {

// The matching bracket, or the end of the text when it is missing.
qsizetype endOfValue(const QString &text, qsizetype from)
{
    int depth = 1;
    for (qsizetype at = from; at < text.size(); ++at) {
        if (text.at(at) == QLatin1Char('('))
            ++depth;
        else if (text.at(at) == QLatin1Char(')') && --depth == 0)
            return at;
    }
    return text.size();
}

} // namespace

QList<VariableText> readVariableList(const QString &text)
{
    QList<VariableText> variables;
    for (qsizetype start = 0;;) {
        const qsizetype open = text.indexOf(QLatin1Char('('), start);
        const QString name = open < 0 ? QString() : text.mid(start, open - start).trimmed();
        if (name.isEmpty())
            return variables;
        const qsizetype end = endOfValue(text, open + 1);
        variables.append({name, text.mid(open + 1, end - open - 1)});
        start = end + 1;
    }
}

void addVariables(tMirvalVariables &store, const QString &list, const QString &prefix)
{
    for (const VariableText &variable : readVariableList(list)) {
        if (variable.name.compare(QLatin1String("*CLEAR"), Qt::CaseInsensitive) == 0)
            store.clear();
        else
            store.set(prefix + variable.name, variable.value);
    }
}

void addClientVariables(const QString &list)
{
    GraphicSession &session = GraphicSession::current();
    if (!session.modes.sharedVariables)
        addVariables(session.clientVariables, list);
    for (const VariableText &variable : readVariableList(list)) {
        if (session.modes.sharedVariables || variable.name.startsWith(QLatin1String("__")))
            SetMirVariable(variable.name, variable.value);
    }
}

QString variableListOf(const tMirvalVariables &store)
{
    QString text;
    for (const auto &entry : store)
        text += entry.name + QLatin1Char('(') + entry.value + QStringLiteral(") ");
    return text;
}
