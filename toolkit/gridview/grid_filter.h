#pragma once

#include "grid_sort.h"

namespace toolkit {

// Weeks begin on Monday. "Last" and "next" days count today; "last" and "next" weeks, months and years are whole
// ones beside the present one.
enum class FilterOperator {
    Equal,
    NotEqual,
    Less,
    LessOrEqual,
    Greater,
    GreaterOrEqual,
    Like, // "%" stands for any text, "_" for any letter
    NotLike,
    Between,
    NotBetween,
    InList,
    NotInList,
    Yesterday,
    Today,
    Tomorrow,
    Last7Days,
    LastWeek,
    Last14Days,
    LastTwoWeeks,
    Last30Days,
    LastMonth,
    LastYear,
    InThePast,
    ThisWeek,
    ThisMonth,
    ThisYear,
    Next7Days,
    NextWeek,
    Next14Days,
    NextTwoWeeks,
    Next30Days,
    NextMonth,
    NextYear,
    InTheFuture,
};

enum class FilterJoin { And, Or, NotAnd, NotOr };

constexpr bool isOr(FilterJoin join)
{
    return join == FilterJoin::Or || join == FilterJoin::NotOr;
}
constexpr bool isDenial(FilterJoin join)
{
    return join == FilterJoin::NotAnd || join == FilterJoin::NotOr;
}

// A condition on a column, or a group of such nodes.
struct FilterNode
{
    int item = -1; // -1: a group
    FilterOperator op = FilterOperator::Equal;
    // Invalid, empty or the word of filterBlank() stands for a blank value. Between and InList take a list, or a text
    // with ";" between the values.
    QVariant value = {};
    QString text = {}; // the value as the user sees it, when it differs

    FilterJoin join = FilterJoin::And;
    std::vector<FilterNode> nodes = {};

    bool isGroup() const { return item < 0; }
    bool operator==(const FilterNode &) const = default;
};

struct GridFilter
{
    FilterNode root;
    bool active = true;
    QString text; // shown in place of the conditions' own words

    bool isEmpty() const { return root.nodes.empty(); }
    bool operator==(const GridFilter &) const = default;
};

QString filterBlank();
QString filterOperatorName(FilterOperator op);
QString filterText(const GridFilter &filter, const GridItems &items);

// The node without its conditions on one item.
FilterNode withoutItem(const FilterNode &node, int item);

// Tells for each record whether it passes. Conditions on items that are not there let all pass.
std::vector<char> passingRecords(const FilterNode &node, const GridItems &items, GridSort &sort);

} // namespace toolkit
