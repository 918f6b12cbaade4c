#include "cell_styles.h"

#include "common/text/fields.h"
#include "data/expression_solver.h"

#include <algorithm>

namespace {

constexpr int CarryPlace = 4; // counted from 0

constexpr int AllColumns = -1;
constexpr int Unknown = -2;

int numberOf(const QString &column, const QStringList &codes)
{
    if (column.compare(QLatin1String("*ALL"), Qt::CaseInsensitive) == 0)
        return AllColumns;
    for (int i = 0; i < codes.size(); ++i) {
        if (codes.at(i).compare(column, Qt::CaseInsensitive) == 0)
            return i;
    }
    return Unknown;
}

// An apostrophe delimits texts, two of them are one within a text.
QString conditionToSolve(QString condition)
{
    const QChar marker(0xE000);
    return condition.toUpper()
        .replace(QLatin1String("''"), marker)
        .replace(QLatin1Char('\''), QLatin1String("&apos;"))
        .replace(marker, QLatin1Char('\''));
}

} // namespace

void CellStyles::setRules(const QString &rules, const QStringList &codes)
{
    m_rules.clear();
    for (const QString &entry : entriesUntilEmpty(rules, QLatin1Char('|'))) {
        const qsizetype equals = entry.indexOf(QLatin1Char('='));
        const QString place = entry.left(equals).trimmed();
        bool isNumber = false;
        const int record = place.section(QLatin1Char(','), 1).toInt(&isNumber);
        m_rules.push_back({numberOf(place.section(QLatin1Char(','), 0, 0), codes), isNumber ? record : -1,
            equals < 0 ? QString() : entry.mid(equals + 1)});
    }
}

QString CellStyles::styleOf(const Rule &rule, const Cell &cell) const
{
    if (!rule.style.startsWith(QLatin1Char('{')))
        return cell.resolve(rule.style);
    const QString inner = UI_GetStringBetween(rule.style, QStringLiteral("{"), QStringLiteral("}"));
    const QString condition = cell.resolve(conditionToSolve(UI_ExtractString(inner, 1, QLatin1Char(';'))));
    const bool holds = tExpressionSolver().SolveComplexExpression(condition) == QLatin1String("1");
    return cell.resolve(UI_ExtractString(inner, holds ? 2 : 3, QLatin1Char(';')));
}

bool CellStyles::carriesOn(const QString &style) const
{
    return !m_styles->GetAttributeByName(style) && style.size() > CarryPlace && style.at(CarryPlace) > QLatin1Char('0')
        && style.at(CarryPlace) <= QLatin1Char('9');
}

bool CellStyles::applyRules(const Cell &cell, CellLook &look) const
{
    bool applied = false;
    for (const Rule &rule : m_rules) {
        const bool isBefore = rule.column >= 0 && rule.column < cell.column;
        if ((!isBefore && rule.column != AllColumns && rule.column != cell.column)
            || (rule.record >= 0 && rule.record != cell.record))
            continue;
        const QString style = styleOf(rule, cell);
        if (!isBefore || carriesOn(style))
            applied = applyNamed(style, look) || applied;
    }
    return applied;
}

bool CellStyles::applyNamed(const QString &nameOrCode, CellLook &look) const
{
    if (nameOrCode.isEmpty() || !m_styles)
        return false;
    if (m_styles->GetAttributeByName(nameOrCode)) {
        m_styles->ApplyStyle(nameOrCode, look.background, look.font);
        return true;
    }
    static constexpr const char *kinds[] = {"*COLORE", "*STILE", "*SFONDO", "*FONT"};
    for (int place = 0; place < int(std::size(kinds)) && place < nameOrCode.size(); ++place) {
        const QChar digit = nameOrCode.at(place);
        if (digit < QLatin1Char('0') || digit > QLatin1Char('9'))
            break;
        if (digit != QLatin1Char('0'))
            m_styles->ApplyStyle(QLatin1String(kinds[place]) + digit, look.background, look.font);
    }
    return true;
}
