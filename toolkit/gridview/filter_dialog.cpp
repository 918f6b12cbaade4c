/*
 * Edits a filter as a tree of widgets that mirrors its tree of FilterNode. A ConditionGroupEdit
 * makes a child edit for each node and so builds nested groups by recursion; group() walks the
 * same widgets to make new nodes, so the filter passed in stays untouched. In a ConditionEdit the
 * column decides which operators are offered, and the operator whether there is a value to type.
 * The edits refer to the one column list that the FilterDialog holds, which needs at least one
 * column.
 */
#include "filter_dialog.h"

#include "toolkit/editors/calendar_popup.h"
#include "toolkit/editors/drop_down_edit.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QHBoxLayout>
#include <QToolButton>

namespace toolkit {
namespace {

constexpr int Indent = 18;
constexpr int ValueWidth = 170;

QToolButton *button(const QString &text, const QString &hint)
{
    auto *made = new QToolButton;
    made->setText(text);
    made->setToolTip(hint);
    made->setAutoRaise(true);
    return made;
}

// Rests on the order of FilterOperator: those from Yesterday on need no value. suits builds on it
// too, so the place of a new operator in the enum matters.
bool takesValue(FilterOperator op)
{
    return op < FilterOperator::Yesterday;
}

bool takesList(FilterOperator op)
{
    return op >= FilterOperator::Between && op <= FilterOperator::NotInList;
}

// Empty parts are kept: "1;;3" gives three values, and an empty text gives one empty value.
QStringList listOf(const QString &text)
{
    QStringList values;
    for (const QString &value : text.split(QLatin1Char(';')))
        values.append(value.trimmed());
    return values;
}

// Operators without a value are for dates alone, Like and NotLike for text alone.
bool suits(FilterOperator op, ValueKind kind)
{
    if (!takesValue(op))
        return kind == ValueKind::Date;
    return kind == ValueKind::Text || (op != FilterOperator::Like && op != FilterOperator::NotLike);
}

} // namespace

// --- One condition ---

ConditionEdit::ConditionEdit(const QList<FilterColumn> &columns, const FilterNode &condition, QWidget *parent)
    : QWidget(parent)
    , m_columns(columns)
    , m_column(new QComboBox)
    , m_operator(new QComboBox)
    , m_value(new DropDownEdit)
{
    for (const FilterColumn &column : columns) {
        m_column->addItem(column.caption);
        // If no column has this item, the box stays on the first one.
        if (column.item == condition.item)
            m_column->setCurrentIndex(m_column->count() - 1);
    }
    m_column->setVisible(columns.size() > 1);
    m_value->setFixedWidth(ValueWidth);
    // A list is joined with "; ", which listOf takes apart again.
    m_value->setText(
        condition.text.isEmpty() ? condition.value.toStringList().join(QLatin1String("; ")) : condition.text);
    CalendarPopup::attachTo(*m_value);
    QToolButton *remove = button(QStringLiteral("×"), tr("Remove this condition"));

    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(m_column);
    layout->addWidget(m_operator);
    layout->addWidget(m_value);
    layout->addStretch();
    layout->addWidget(remove);

    fillOperators(condition.op);
    // The new column may not offer the old operator, so the choice starts again at Equal.
    // Connected only after m_column is set, so that the condition's own operator survives the
    // constructor.
    connect(m_column, &QComboBox::currentIndexChanged, this, [this] { fillOperators(FilterOperator::Equal); });
    connect(m_operator, &QComboBox::currentIndexChanged, this, &ConditionEdit::showValue);
    connect(remove, &QToolButton::clicked, this, &ConditionEdit::removed);
}

const FilterColumn &ConditionEdit::column() const
{
    return m_columns.at(std::max(0, m_column->currentIndex()));
}

void ConditionEdit::fillOperators(FilterOperator chosen)
{
    m_operator->clear();
    for (int op = 0; op <= int(FilterOperator::InTheFuture); ++op) {
        if (!suits(FilterOperator(op), column().kind))
            continue;
        // The operator goes along as item data, since places in the box and values of the enum
        // differ once one is skipped: a number column has no Like.
        m_operator->addItem(filterOperatorName(FilterOperator(op)), op);
        // If the chosen operator does not suit the column, the first entry stays current.
        if (op == int(chosen))
            m_operator->setCurrentIndex(m_operator->count() - 1);
    }
    // In the constructor m_operator is not connected yet, so the value field is set up by this
    // call.
    showValue();
}

void ConditionEdit::showValue()
{
    // Hidden, not emptied: the text is back when the user returns to an operator that takes a
    // value.
    m_value->setVisible(takesValue(FilterOperator(m_operator->currentData().toInt())));
    m_value->setButton(0, column().kind == ValueKind::Date);
}

FilterNode ConditionEdit::condition() const
{
    FilterNode node;
    node.item = column().item;
    node.op = FilterOperator(m_operator->currentData().toInt());
    // An operator that takes no value leaves node.value unset, whatever the hidden field still
    // holds.
    if (takesList(node.op))
        node.value = listOf(m_value->text());
    else if (takesValue(node.op))
        node.value = m_value->text().trimmed();
    return node;
}

// --- A group ---

ConditionGroupEdit::ConditionGroupEdit(const QList<FilterColumn> &columns, const FilterNode &group, QWidget *parent)
    : QWidget(parent)
    , m_columns(columns)
    , m_join(new QComboBox)
    , m_nodes(new QVBoxLayout)
{
    // In the order of FilterJoin.
    m_join->addItems({tr("All of these"), tr("Any of these"), tr("Not all of these"), tr("None of these")});
    m_join->setCurrentIndex(int(group.join));
    QToolButton *addCondition = button(tr("+ Condition"), tr("Add a condition to this group"));
    QToolButton *addGroup = button(tr("+ Group"), tr("Add a group with a join of its own"));
    QToolButton *remove = button(QStringLiteral("×"), tr("Remove this group"));
    // The dialog creates the outermost group without a parent; the layout gives it one only later.
    // Hence the argument is asked here, at construction.
    const bool isRoot = !qobject_cast<ConditionGroupEdit *>(parent);
    remove->setVisible(!isRoot);
    addGroup->setVisible(columns.size() > 1);

    auto *head = new QHBoxLayout;
    for (QWidget *widget : std::initializer_list<QWidget *>{m_join, addCondition, addGroup})
        head->addWidget(widget);
    head->addStretch();
    head->addWidget(remove);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(isRoot ? 0 : Indent, 0, 0, 0);
    layout->addLayout(head);
    layout->addLayout(m_nodes);
    m_nodes->setContentsMargins(Indent, 0, 0, 0);
    for (const FilterNode &node : group.nodes)
        add(node);

    FilterNode blank;
    blank.item = columns.first().item;
    // blank is captured by value, as the local one ends with the constructor.
    connect(addCondition, &QToolButton::clicked, this, [this, blank] { add(blank); });
    connect(addGroup, &QToolButton::clicked, this, [this, blank] {
        FilterNode inner;
        inner.join = FilterJoin::Or;
        // Starts with one condition, because group() leaves out inner groups that have none.
        inner.nodes = {blank};
        add(inner);
    });
    connect(remove, &QToolButton::clicked, this, &ConditionGroupEdit::removed);
}

void ConditionGroupEdit::add(const FilterNode &node)
{
    // Generic, as each of the two edit classes declares a removed signal of its own.
    const auto addWidget = [this](auto *edit) {
        // The signal comes from a click inside the edit, so it must not be deleted on the spot.
        // Once deleted, it also drops out of m_nodes, and group() no longer meets it.
        connect(edit, &std::remove_pointer_t<decltype(edit)>::removed, edit, &QObject::deleteLater);
        m_nodes->addWidget(edit);
    };
    if (node.isGroup())
        addWidget(new ConditionGroupEdit(m_columns, node, this));
    else
        addWidget(new ConditionEdit(m_columns, node, this));
}

FilterNode ConditionGroupEdit::group() const
{
    FilterNode node;
    node.join = FilterJoin(m_join->currentIndex());
    for (int i = 0; i < m_nodes->count(); ++i) {
        QWidget *widget = m_nodes->itemAt(i)->widget();
        if (const auto *inner = qobject_cast<const ConditionGroupEdit *>(widget)) {
            // An inner group that holds only empty groups comes back empty itself and is dropped
            // too. The outermost one is returned even when empty.
            if (FilterNode group = inner->group(); !group.nodes.empty())
                node.nodes.push_back(std::move(group));
        } else if (const auto *condition = qobject_cast<const ConditionEdit *>(widget)) {
            node.nodes.push_back(condition->condition());
        }
    }
    return node;
}

// --- Dialog ---

FilterDialog::FilterDialog(const QList<FilterColumn> &columns, const FilterNode &root, QWidget *parent)
    : QDialog(parent)
    , m_columns(columns)
    , m_root(new ConditionGroupEdit(m_columns, root, nullptr))
{
    auto *buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_root);
    layout->addStretch();
    layout->addWidget(buttons);
    // Lets the dialog grow with the conditions that are added.
    layout->setSizeConstraint(QLayout::SetMinimumSize);
    // The dialog is gone after closing, so root() has to be read while accepted is handled.
    setAttribute(Qt::WA_DeleteOnClose);
}

} // namespace toolkit
