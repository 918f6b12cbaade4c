// The words of a filter, as the user reads them.
#include "grid_filter.h"

#include <QCoreApplication>
#include <array>

namespace toolkit {
namespace {

// In the order of FilterOperator.
constexpr std::array operatorNames{
    QT_TRANSLATE_NOOP("GridFilter", "equals"),
    QT_TRANSLATE_NOOP("GridFilter", "does not equal"),
    QT_TRANSLATE_NOOP("GridFilter", "is less than"),
    QT_TRANSLATE_NOOP("GridFilter", "is less than or equal to"),
    QT_TRANSLATE_NOOP("GridFilter", "is greater than"),
    QT_TRANSLATE_NOOP("GridFilter", "is greater than or equal to"),
    QT_TRANSLATE_NOOP("GridFilter", "is like"),
    QT_TRANSLATE_NOOP("GridFilter", "is not like"),
    QT_TRANSLATE_NOOP("GridFilter", "is between"),
    QT_TRANSLATE_NOOP("GridFilter", "is not between"),
    QT_TRANSLATE_NOOP("GridFilter", "is one of"),
    QT_TRANSLATE_NOOP("GridFilter", "is none of"),
    QT_TRANSLATE_NOOP("GridFilter", "is yesterday"),
    QT_TRANSLATE_NOOP("GridFilter", "is today"),
    QT_TRANSLATE_NOOP("GridFilter", "is tomorrow"),
    QT_TRANSLATE_NOOP("GridFilter", "is in the last 7 days"),
    QT_TRANSLATE_NOOP("GridFilter", "is last week"),
    QT_TRANSLATE_NOOP("GridFilter", "is in the last 14 days"),
    QT_TRANSLATE_NOOP("GridFilter", "is in the last two weeks"),
    QT_TRANSLATE_NOOP("GridFilter", "is in the last 30 days"),
    QT_TRANSLATE_NOOP("GridFilter", "is last month"),
    QT_TRANSLATE_NOOP("GridFilter", "is last year"),
    QT_TRANSLATE_NOOP("GridFilter", "is in the past"),
    QT_TRANSLATE_NOOP("GridFilter", "is this week"),
    QT_TRANSLATE_NOOP("GridFilter", "is this month"),
    QT_TRANSLATE_NOOP("GridFilter", "is this year"),
    QT_TRANSLATE_NOOP("GridFilter", "is in the next 7 days"),
    QT_TRANSLATE_NOOP("GridFilter", "is next week"),
    QT_TRANSLATE_NOOP("GridFilter", "is in the next 14 days"),
    QT_TRANSLATE_NOOP("GridFilter", "is in the next two weeks"),
    QT_TRANSLATE_NOOP("GridFilter", "is in the next 30 days"),
    QT_TRANSLATE_NOOP("GridFilter", "is next month"),
    QT_TRANSLATE_NOOP("GridFilter", "is next year"),
    QT_TRANSLATE_NOOP("GridFilter", "is in the future"),
};
// filterOperatorName() uses the operator as an index, so a missing or surplus name must stop the
// build. Names in the wrong order are not noticed, and an operator added after InTheFuture has to
// be named here in its place.
static_assert(operatorNames.size() == std::size_t(FilterOperator::InTheFuture) + 1);

// The context has to be the one the names above are marked with, or their translations are not
// found.
QString translated(const char *text)
{
    return QCoreApplication::translate("GridFilter", text);
}

QString valueText(const FilterNode &condition)
{
    // The name of a relative operator already says everything, so no value follows it.
    if (condition.op >= FilterOperator::Yesterday)
        return {};
    QString text = condition.text;
    // The text the user saw goes first. Without one, a list of 1 and 5 reads "1; 5", and a value
    // with no text reads as the blank word.
    if (text.isEmpty())
        text = condition.value.canConvert<QStringList>() ? condition.value.toStringList().join(QLatin1String("; "))
                                                         : condition.value.toString();
    return QLatin1Char(' ') + (text.isEmpty() ? filterBlank() : text);
}

QString nodeText(const FilterNode &node, const GridItems &items)
{
    if (!node.isGroup()) {
        const TableField *field = items.field(node.item);
        // A condition on a field that is not there gives no text, and the group around it leaves
        // it out.
        return field ? field->display.label + QLatin1Char(' ') + filterOperatorName(node.op) + valueText(node)
                     : QString();
    }
    QStringList parts;
    for (const FilterNode &inner : node.nodes) {
        const QString text = nodeText(inner, items);
        // Brackets are needed only where several nodes stand inside several others, as in "A and
        // (B or C)". A denied group brings its own with "not (...)", and a plain condition has no
        // nodes and never gets any.
        const bool isMixed = inner.nodes.size() > 1 && node.nodes.size() > 1 && !isDenial(inner.join);
        if (!text.isEmpty())
            parts << (isMixed ? QLatin1Char('(') + text + QLatin1Char(')') : text);
    }
    // NotOr is joined with "or" as well, since the denial goes around the whole: "not (A or B)".
    const QString all = parts.join(isOr(node.join) ? translated(" or ") : translated(" and "));
    return isDenial(node.join) ? translated("not (%1)").arg(all) : all;
}

} // namespace

QString filterBlank()
{
    // ConditionTest compares condition values with this same word, so a blank can be given in the
    // form in which it is shown.
    return translated("blank");
}

QString filterOperatorName(FilterOperator op)
{
    return translated(operatorNames.at(std::size_t(op)));
}

QString filterText(const GridFilter &filter, const GridItems &items)
{
    return filter.text.isEmpty() ? nodeText(filter.root, items) : filter.text;
}

} // namespace toolkit
