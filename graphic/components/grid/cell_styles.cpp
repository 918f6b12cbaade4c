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

bool hasCarryDigit(const QString &style)
{
    return style.size() > CarryPlace && style.at(CarryPlace) > QLatin1Char('0')
        && style.at(CarryPlace) <= QLatin1Char('9');
}

// Any of the texts that the rule may come to.
bool mayCarryOn(const QString &rule)
{
    if (!rule.startsWith(QLatin1Char('{')))
        return rule.contains(QLatin1Char('[')) || hasCarryDigit(rule);
    const QString inner = UI_GetStringBetween(rule, QStringLiteral("{"), QStringLiteral("}"));
    const QString then = UI_ExtractString(inner, 2, QLatin1Char(';')),
                  other = UI_ExtractString(inner, 3, QLatin1Char(';'));
    return then.contains(QLatin1Char('[')) || other.contains(QLatin1Char('[')) || hasCarryDigit(then)
        || hasCarryDigit(other);
}

} // namespace

void CellStyles::setRules(const QString &rules, const QStringList &codes)
{
    m_rules.clear();
    m_solved = {};
    for (const QString &entry : entriesUntilEmpty(rules, QLatin1Char('|'))) {
        const qsizetype equals = entry.indexOf(QLatin1Char('='));
        const QString place = entry.left(equals).trimmed();
        bool isNumber = false;
        const int record = place.section(QLatin1Char(','), 1).toInt(&isNumber);
        const QString style = equals < 0 ? QString() : entry.mid(equals + 1);
        m_rules.push_back(
            {numberOf(place.section(QLatin1Char(','), 0, 0), codes), isNumber ? record : -1, style, mayCarryOn(style)});
    }
}

const QString &CellStyles::styleOf(size_t rule, const Cell &cell) const
{
    if (m_solved.record != cell.record)
        m_solved = {cell.record, std::vector<std::optional<QString>>(m_rules.size())};
    std::optional<QString> &solved = m_solved.styles[rule];
    if (!solved)
        solved = solvedStyle(m_rules[rule], cell);
    return *solved;
}

QString CellStyles::solvedStyle(const Rule &rule, const Cell &cell) const
{
    if (!rule.style.startsWith(QLatin1Char('{')))
        return cell.resolve(rule.style);
    const QString inner = UI_GetStringBetween(rule.style, QStringLiteral("{"), QStringLiteral("}"));
    const QString condition =
        cell.resolve(expressionOfDocument(UI_ExtractString(inner, 1, QLatin1Char(';')).toUpper()));
    bool holds = false;
    try {
        holds = tExpressionSolver().SolveComplexExpression(condition) == QLatin1String("1");
    } catch (const std::exception &) {
        // What cannot be worked out for this record, such as a division by its zero, does not hold.
    }
    return cell.resolve(UI_ExtractString(inner, holds ? 2 : 3, QLatin1Char(';')));
}

bool CellStyles::carriesOn(const QString &style) const
{
    return hasCarryDigit(style) && !(m_styles && m_styles->GetAttributeByName(style));
}

bool CellStyles::applyRules(const Cell &cell, CellLook &look) const
{
    bool applied = false;
    for (size_t i = 0; i < m_rules.size(); ++i) {
        const Rule &rule = m_rules[i];
        const bool isBefore = rule.mayCarryOn && rule.column >= 0 && rule.column < cell.column;
        if ((!isBefore && rule.column != AllColumns && rule.column != cell.column)
            || (rule.record >= 0 && rule.record != cell.record))
            continue;
        const QString style = styleOf(i, cell);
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
