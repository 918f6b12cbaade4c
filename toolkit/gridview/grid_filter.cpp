/*
 * Works out which records pass a tree of conditions, as one flag for each record. passingRecords()
 * walks the tree and hands each leaf to passingCondition(), which builds a ConditionTest, puts it
 * to the sample records of the column's values and spreads the answers over the records. The test
 * first reduces its operator: a negated one to what it denies, one relative to today to a span of
 * days. withoutItem() stands apart and copies a tree with some conditions left out.
 */
#include "grid_filter.h"

#include <QRegularExpression>
#include <algorithm>
#include <array>
#include <cmath>

namespace toolkit {
namespace {

enum class Unit { Day, Week, Month, Year };

// A stretch of time beside today: so many units from the one that stands "first" after the present one.
struct RelativePeriod
{
    Unit unit;
    int first;
    int count;
};

// In days, about 2,700 years: far enough to act as no limit, while the same date arithmetic serves
// as for the other periods.
constexpr int ages = 1'000'000;

// From FilterOperator::Yesterday on, in its order.
constexpr std::array relativePeriods{
    RelativePeriod{Unit::Day, -1, 1},
    RelativePeriod{Unit::Day, 0, 1},
    RelativePeriod{Unit::Day, 1, 1},
    RelativePeriod{Unit::Day, -6, 7},
    RelativePeriod{Unit::Week, -1, 1},
    RelativePeriod{Unit::Day, -13, 14},
    RelativePeriod{Unit::Week, -2, 2},
    RelativePeriod{Unit::Day, -29, 30},
    RelativePeriod{Unit::Month, -1, 1},
    RelativePeriod{Unit::Year, -1, 1},
    RelativePeriod{Unit::Day, -ages, ages},
    RelativePeriod{Unit::Week, 0, 1},
    RelativePeriod{Unit::Month, 0, 1},
    RelativePeriod{Unit::Year, 0, 1},
    RelativePeriod{Unit::Day, 0, 7},
    RelativePeriod{Unit::Week, 1, 1},
    RelativePeriod{Unit::Day, 0, 14},
    RelativePeriod{Unit::Week, 1, 2},
    RelativePeriod{Unit::Day, 0, 30},
    RelativePeriod{Unit::Month, 1, 1},
    RelativePeriod{Unit::Year, 1, 1},
    RelativePeriod{Unit::Day, 1, ages},
};

bool isRelative(FilterOperator op)
{
    // Holds only while the relative operators stand together at the end of FilterOperator, from
    // Yesterday on.
    return op >= FilterOperator::Yesterday;
}

QDate startOf(Unit unit, int distance, QDate today)
{
    switch (unit) {
    case Unit::Day:
        return today.addDays(distance);
    case Unit::Week:
        // dayOfWeek() counts Monday as 1, so on a Wednesday 1 - 3 goes back two days to Monday,
        // and distance -1 goes back nine.
        return today.addDays(1 - today.dayOfWeek() + 7 * distance);
    case Unit::Month:
        // Starting from the 1st keeps addMonths() from having to shorten a day such as the 31st.
        return QDate(today.year(), today.month(), 1).addMonths(distance);
    case Unit::Year:
        break;
    }
    return QDate(today.year() + distance, 1, 1);
}

std::pair<QDate, QDate> firstAndLastDay(FilterOperator op, QDate today)
{
    // The last day is the one before the next period starts, so months of any length come out
    // right: on 15 March, LastMonth {-1, 1} runs from 1 February to the day before 1 March. An
    // operator before Yesterday has no entry, and at() throws for it.
    const RelativePeriod &period = relativePeriods.at(std::size_t(op) - std::size_t(FilterOperator::Yesterday));
    return {startOf(period.unit, period.first, today),
        startOf(period.unit, period.first + period.count, today).addDays(-1)};
}

// Negated operators are tested as what they deny.
FilterOperator denied(FilterOperator op)
{
    switch (op) {
    case FilterOperator::NotEqual:
        return FilterOperator::Equal;
    case FilterOperator::NotLike:
        return FilterOperator::Like;
    case FilterOperator::NotBetween:
        return FilterOperator::Between;
    case FilterOperator::NotInList:
        return FilterOperator::InList;
    default:
        return op;
    }
}

QRegularExpression patternOf(const QString &like)
{
    // Escaping comes first and turns "%" into "\%" but leaves "_" alone, hence the two different
    // searches: "a%_1.5" becomes "a\%_1\.5" and then "a.*.1\.5".
    QString pattern = QRegularExpression::escape(like);
    pattern.replace(QLatin1String("\\%"), QLatin1String(".*"));
    pattern.replace(QLatin1Char('_'), QLatin1Char('.'));
    return QRegularExpression(QRegularExpression::anchoredPattern(pattern),
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption);
}

// A condition made ready to be put to many records.
class ConditionTest
{
public:
    ConditionTest(const GridItems &items, const FilterNode &condition)
        : m_items(items)
        , m_item(condition.item)
        , m_op(denied(condition.op))
        , m_isDenial(m_op != condition.op)
    {
        // Today is read once, so all records are measured against the same days; a test kept past
        // midnight would still use the old ones.
        if (isRelative(m_op)) {
            const auto [first, last] = firstAndLastDay(m_op, QDate::currentDate());
            m_operands = {operandOf(first), operandOf(last)};
            m_op = FilterOperator::Between;
        } else if (m_op == FilterOperator::Like) {
            m_pattern = patternOf(condition.value.toString());
        } else {
            readOperands(condition.value);
        }
    }

    bool operator()(int record) const { return holds(record) != m_isDenial; }

private:
    struct Operand
    {
        double number;
        QString text;
        bool isBlank;
    };

    Operand operandOf(const QVariant &value) const
    {
        const QString text = value.toString();
        return {m_items.numberOf(value, m_item), text, text.isEmpty() || text == filterBlank()};
    }

    void readOperands(const QVariant &value)
    {
        const bool takesList = m_op == FilterOperator::Between || m_op == FilterOperator::InList;
        QVariantList values{value};
        if (takesList && value.canConvert<QVariantList>() && value.typeId() != QMetaType::QString)
            values = value.toList();
        else if (takesList)
            values = QVariant(value.toString().split(QLatin1Char(';'))).toList();
        for (const QVariant &one : std::as_const(values))
            m_operands.push_back(operandOf(one));
        // Between needs two limits: a single value serves as both, and values after the second are
        // dropped, so "1;5;9" leaves 1 and 5.
        if (m_op == FilterOperator::Between)
            m_operands.resize(2, m_operands.front());
    }

    Operand ownOperand(int record) const
    {
        Operand own{m_items.number(record, m_item), {}, false};
        // NaN stands for "no number". Only then is the text read, so a zero never counts as blank.
        if (std::isnan(own.number)) {
            own.text = m_items.dataText(record, m_item);
            own.isBlank = own.text.isEmpty();
        }
        return own;
    }

    static int compare(const Operand &a, const Operand &b)
    {
        // NaN has to be kept out: both comparisons would be false for it, and it would seem equal
        // to any number.
        if (!std::isnan(a.number) && !std::isnan(b.number))
            return a.number < b.number ? -1 : a.number > b.number;
        if (a.text.compare(b.text, Qt::CaseInsensitive) == 0)
            return 0;
        // When the sort forms agree, the plain comparison decides, so texts that differ in more
        // than case never come out as equal.
        const int forms = sortForm(a.text.toUtf8()).compare(sortForm(b.text.toUtf8()));
        return forms ? forms : a.text.compare(b.text);
    }

    bool holds(int record) const
    {
        if (m_op == FilterOperator::Like)
            return m_pattern.match(m_items.dataText(record, m_item)).hasMatch();

        const Operand own = ownOperand(record);
        const auto equals = [&own](const Operand &other) {
            return own.isBlank || other.isBlank ? own.isBlank == other.isBlank : compare(own, other) == 0;
        };
        if (m_op == FilterOperator::Equal || m_op == FilterOperator::InList)
            return std::any_of(m_operands.begin(), m_operands.end(), equals);
        // A blank record has no place in an order and fails here. NotBetween, tested as a denied
        // Between, therefore lets it pass.
        if (own.isBlank)
            return false;

        const int order = compare(own, m_operands.front());
        switch (m_op) {
        case FilterOperator::Less:
            return order < 0;
        case FilterOperator::LessOrEqual:
            return order <= 0;
        case FilterOperator::Greater:
            return order > 0;
        case FilterOperator::GreaterOrEqual:
            return order >= 0;
        // Only Between gets here, and both limits belong to it. They are not put in order: from 9
        // to 1 holds for no number.
        default:
            return order >= 0 && compare(own, m_operands.back()) <= 0;
        }
    }

    const GridItems &m_items;
    int m_item;
    // Has to stay declared before m_isDenial, whose initializer reads it.
    FilterOperator m_op;
    bool m_isDenial;
    std::vector<Operand> m_operands;
    QRegularExpression m_pattern;
};

std::vector<char> passingCondition(const FilterNode &condition, const GridItems &items, GridSort &sort)
{
    if (!items.field(condition.item))
        return std::vector<char>(std::size_t(items.recordCount()), true);
    const ConditionTest test(items, condition);
    // Each record's place is an index into the samples, so the test runs once for each sample:
    // places {0, 0, 1} with answers {true, false} give {true, true, false}.
    const ColumnValues &values = sort.valuesOf(items, condition.item);
    std::vector<char> passes;
    for (int sample : values.samples)
        passes.push_back(test(sample));
    std::vector<char> records;
    for (int place : values.places)
        records.push_back(passes[std::size_t(place)]);
    return records;
}

} // namespace

FilterNode withoutItem(const FilterNode &node, int item)
{
    FilterNode rest = node;
    // Only inner nodes are removed, and a group that loses all of its own stays in the tree as an
    // empty group.
    std::erase_if(rest.nodes, [item](const FilterNode &inner) { return inner.item == item && !inner.isGroup(); });
    for (FilterNode &inner : rest.nodes)
        inner = withoutItem(inner, item);
    return rest;
}

std::vector<char> passingRecords(const FilterNode &node, const GridItems &items, GridSort &sort)
{
    if (!node.isGroup())
        return passingCondition(node, items, sort);
    if (node.nodes.empty())
        return std::vector<char>(std::size_t(items.recordCount()), true);

    const bool anyPasses = isOr(node.join);
    // Starts with the value that changes nothing: true for "and", false for "or". With NotAnd, {1,
    // 1, 0} and {1, 0, 1} join to {1, 0, 0}, which is then turned into {0, 1, 1}.
    std::vector<char> result(std::size_t(items.recordCount()), !anyPasses);
    for (const FilterNode &inner : node.nodes) {
        const std::vector<char> passes = passingRecords(inner, items, sort);
        for (std::size_t record = 0; record < result.size(); ++record)
            result[record] = anyPasses ? result[record] || passes[record] : result[record] && passes[record];
    }
    if (isDenial(node.join)) {
        for (char &passes : result)
            passes = !passes;
    }
    return result;
}

} // namespace toolkit
