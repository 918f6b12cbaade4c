/*
 * Turns the stored text of a filter into the tree of conditions that the grid view works with, and
 * such a tree back into text. Reading finds the column of each entry through the grid and builds
 * one condition from each pair of operator and value. Writing walks the nodes under the root and
 * composes the same pieces again. Both directions share the tables of operator words and join
 * words, and both ask the grid about its columns, so these must be in place before either is
 * called.
 */
#include "filter_text.h"

#include "common/card/object_types.h"
#include "common/text/dates_and_times.h"
#include "common/text/fields.h"
#include "data/column_code.h"
#include "db_grid.h"
#include "toolkit/core/format_settings.h"

#include <QLocale>

using toolkit::FilterJoin;
using toolkit::FilterNode;
using toolkit::FilterOperator;

namespace {

struct Word
{
    const char *word;
    FilterOperator op;
};

// For writing the first of an operator's words counts.
constexpr Word words[] = {
    {"EQ", FilterOperator::Equal},
    {"NULL", FilterOperator::Equal},
    {"NE", FilterOperator::NotEqual},
    {"NNULL", FilterOperator::NotEqual},
    {"LT", FilterOperator::Less},
    {"LE", FilterOperator::LessOrEqual},
    {"GT", FilterOperator::Greater},
    {"GE", FilterOperator::GreaterOrEqual},
    {"LIKE", FilterOperator::Like},
    {"NLIKE", FilterOperator::NotLike},
    {"BETW", FilterOperator::Between},
    {"NBETW", FilterOperator::NotBetween},
    {"INLIST", FilterOperator::InList},
    {"NINLIST", FilterOperator::NotInList},
    {"YEST", FilterOperator::Yesterday},
    {"TODAY", FilterOperator::Today},
    {"TOMOR", FilterOperator::Tomorrow},
    {"LAST7", FilterOperator::Last7Days},
    {"LASTW", FilterOperator::LastWeek},
    {"LAST14", FilterOperator::Last14Days},
    {"LAST2W", FilterOperator::LastTwoWeeks},
    {"LAST30", FilterOperator::Last30Days},
    {"LASTM", FilterOperator::LastMonth},
    {"LASTY", FilterOperator::LastYear},
    {"PAST", FilterOperator::InThePast},
    {"WEEK", FilterOperator::ThisWeek},
    {"MONTH", FilterOperator::ThisMonth},
    {"YEAR", FilterOperator::ThisYear},
    {"NEXT7", FilterOperator::Next7Days},
    {"NEXTW", FilterOperator::NextWeek},
    {"NEXT14", FilterOperator::Next14Days},
    {"NEXT2W", FilterOperator::NextTwoWeeks},
    {"NEXT30", FilterOperator::Next30Days},
    {"NEXTM", FilterOperator::NextMonth},
    {"NEXTY", FilterOperator::NextYear},
    {"FUTURE", FilterOperator::InTheFuture},
};

// The match is exact and minds the case. An unknown or missing word counts as Equal, so the
// condition stays in the filter.
FilterOperator operatorOf(const QString &text)
{
    for (const Word &known : words) {
        if (text == QLatin1String(known.word))
            return known.op;
    }
    return FilterOperator::Equal;
}

// The first row wins, so a filter read from "NULL" is written as "EQ" and one from "NNULL" as
// "NE". The blank value carries the difference.
QString wordOf(FilterOperator op)
{
    for (const Word &known : words) {
        if (known.op == op)
            return QString::fromLatin1(known.word);
    }
    return {};
}

constexpr const char *joins[] = {"AND", "OR", "NAND", "NOR"}; // as in FilterJoin

// The index is cast straight to the enum, so the array must keep the order of the enumerators. An
// unknown or missing word joins with And.
FilterJoin joinOf(const QString &text)
{
    for (int i = 0; i < int(std::size(joins)); ++i) {
        if (text == QLatin1String(joins[i]))
            return FilterJoin(i);
    }
    return FilterJoin::And;
}

// Compares positions in the enum: an operator placed between Between and NotInList would have its
// value split as a list.
bool hasList(FilterOperator op)
{
    return op >= FilterOperator::Between && op <= FilterOperator::NotInList;
}

FilterNode conditionOf(int column, const QString &word, const QString &value)
{
    FilterNode node{.item = column, .op = operatorOf(word)};
    // An empty text, "blank" in small letters and "*BLANK" in any case all mean no value, and
    // node.value is then left unset.
    const bool isBlank = value.isEmpty() || value == QLatin1String("blank")
        || value.compare(QLatin1String("*BLANK"), Qt::CaseInsensitive) == 0;
    // Lists come before the test for blanks: "10\20" after BETW becomes the two texts 10 and 20.
    if (hasList(node.op))
        node.value = value.split(QLatin1Char('\\'));
    else if (!isBlank)
        node.value = value;
    return node;
}

// Numbers as the user writes them, dates as the digits of the server, so that they mean the same when read again.
QString textOfValue(const QVariant &value, const QString &type)
{
    if (value.typeId() == QMetaType::Double)
        return QString::number(value.toDouble(), 'f', QLocale::FloatingPointShortest)
            .replace(QLatin1Char('.'), toolkit::FormatSettings::current().decimalSeparator);
    return UI_IsDateType(type) ? UI_DisplayDateToServer(value.toString(), type) : value.toString();
}

QString valueTextOf(const FilterNode &node, const QString &type)
{
    QVariantList values{node.value};
    // A list typed as "10;20" is split here and written as "10\20", because ";" already divides
    // the fields of an entry.
    if (hasList(node.op)) // typed ones are one text
        values = node.value.typeId() == QMetaType::QString
            ? QVariant(node.value.toString().split(QLatin1Char(';'))).toList()
            : node.value.toList();
    QStringList texts;
    for (const QVariant &value : std::as_const(values))
        texts << textOfValue(value, type);
    const QString value = texts.join(QLatin1Char('\\'));
    // For an operator without a list, conditionOf reads this word back as no value.
    return value.isEmpty() ? QStringLiteral("*BLANK") : value;
}

QString conditionText(const FilterNode &node, const tSchedaDbGrid &grid)
{
    const tColumnInfo *info = grid.columnInfo(node.item);
    return wordOf(node.op) + QLatin1Char(';') + valueTextOf(node, info ? info->fOgg : QString());
}

} // namespace

toolkit::GridFilter filterOfText(const QString &text, const tSchedaDbGrid &grid)
{
    toolkit::GridFilter filter;
    for (const QString &entry : entriesUntilEmpty(text, QLatin1Char('|'))) {
        const QStringList fields = entry.split(QLatin1Char(';'));
        const int column = grid.columnOf(fields.value(0));
        // A code that this grid lacks drops its whole entry; the other entries still count.
        if (column < 0)
            continue;
        std::vector<FilterNode> conditions;
        // In "CODE;GE;10;AND;LE;20" the steps land on 1 (GE, 10) and 4 (LE, 20). A missing value
        // at the end reads as empty.
        for (qsizetype i = 1; i < fields.size(); i += 3) // operator, value, and the word that joins the next one
            conditions.push_back(conditionOf(column, fields.value(i), fields.value(i + 1)));
        if (conditions.size() == 1)
            filter.root.nodes.push_back(conditions.front());
        else
            filter.root.nodes.push_back({.join = joinOf(fields.value(3)), .nodes = conditions});
    }
    return filter;
}

QString textOfFilter(const toolkit::GridFilter &filter, const tSchedaDbGrid &grid)
{
    QStringList entries;
    for (const FilterNode &node : filter.root.nodes) {
        // A group is represented by its first condition, whose column gives the code of the entry.
        // An empty group stands for itself and so is skipped below, as is one that begins with
        // another group.
        const FilterNode &first = node.isGroup() && !node.nodes.empty() ? node.nodes.front() : node;
        if (first.isGroup())
            continue; // conditions that only the dialog can make
        QString entry = codeOfField(grid.columns()[first.item].tag) + QLatin1Char(';') + conditionText(first, grid);
        for (size_t i = 1; node.isGroup() && i < node.nodes.size(); ++i)
            entry += QLatin1Char(';') + QLatin1String(joins[int(node.join)]) + QLatin1Char(';')
                + conditionText(node.nodes[i], grid);
        entries << entry;
    }
    return entries.join(QLatin1Char('|'));
}
