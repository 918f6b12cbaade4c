#pragma once

#include "common/paint/display_styles.h"

#include <QString>
#include <functional>
#include <optional>
#include <vector>

struct CellLook
{
    BgrColour background;
    DisplayFont font;
};

// Colours and fonts by which rules of a setup and data of rows mark cells. A style is a name, or a code of digits that
// stand for built-in ones: "12001" is "*COLORE1" and "*STILE2", and the last digit carries it on to the columns behind.
class CellStyles
{
public:
    // A text with references to the values of a row; for the condition of a rule it becomes an expression.
    using Resolver = std::function<QString(const QString &text)>;
    // What a rule asks of its cell.
    struct Cell
    {
        int column;
        int record;
        Resolver resolve;
    };

    void setStyles(const tDisplayAttributes *styles) { m_styles = styles; }
    // "COLUMN=rule|…", with "*ALL" for all columns and "COLUMN,7" for one record. A rule is a style or
    // "{condition;style;other style}". The codes tell the numbers of the columns.
    void setRules(const QString &rules, const QStringList &codes);
    bool hasRules() const { return !m_rules.empty(); }
    void forgetRecord() { m_solved = {}; } // when its values changed

    // Each answers whether there was a style, known or not.
    bool applyRules(const Cell &cell, CellLook &look) const;
    bool applyNamed(const QString &nameOrCode, CellLook &look) const;

private:
    struct Rule
    {
        int column; // AllColumns, or Unknown for one that is not there
        int record; // -1: all
        QString style;
        bool mayCarryOn; // to the columns behind
    };
    const QString &styleOf(size_t rule, const Cell &cell) const;
    QString solvedStyle(const Rule &rule, const Cell &cell) const;
    bool carriesOn(const QString &style) const;

    const tDisplayAttributes *m_styles = nullptr;
    std::vector<Rule> m_rules;
    // A rule says the same for all cells of a record, which are painted one after the other.
    struct Solved
    {
        int record = -1;
        std::vector<std::optional<QString>> styles; // by rule
    };
    mutable Solved m_solved;
};
