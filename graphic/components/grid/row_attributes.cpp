/*
 * Spreads the values of style and lock columns over the cells of each row in a grid document.
 * PrepareRowAttributes() turns the columns into a list of kinds, and entriesOf() walks through a
 * row's values along that list. The two texts it builds have one entry per listed column and are
 * written back to the row. Both depend on the kinds standing in the order of the values.
 */
#include "row_attributes.h"

#include "common/xml/xml_attributes.h"
#include "data/grid_document.h"

#include <algorithm>

namespace {

enum class Kind { Data, Style, Lock, Computed };

// A value may be for its own place only, or for all columns up to the next one of its kind.
bool goesOn(const QString &value, int place)
{
    return value.size() > place && value.at(place) == QLatin1Char('1');
}

struct Entries
{
    QString styles = QStringLiteral("|");
    QString attributes = QStringLiteral("|");
};

// Columns Lock, Data, Data with "51" in the first give "|ReadOnly(51)|ReadOnly(51)|ReadOnly(51)|";
// with "50" they give "|ReadOnly(50)|||".
Entries entriesOf(const std::vector<Kind> &columns, const QStringList &values)
{
    Entries entries;
    QString style, lock; // that go on
    qsizetype next = 0;
    for (const Kind kind : columns) {
        // A computed column uses up no value, else all later ones would shift. A row that is too
        // short yields empty values.
        const QString value = kind == Kind::Computed ? QString() : values.value(next++);
        QString ownStyle, ownLock;
        if (kind == Kind::Style) {
            ownStyle = value;
            // Each style column starts anew: an empty one ends the style that went on before it.
            style = goesOn(value, 4) ? value : QString();
        } else if (kind == Kind::Lock) {
            if (!value.isEmpty())
                ownLock = QStringLiteral("ReadOnly(") + value + QLatin1Char(')');
            lock = goesOn(value, 1) ? ownLock : QString();
        }
        entries.styles += (ownStyle.isEmpty() ? style : ownStyle) + QLatin1Char('|');
        entries.attributes += (ownLock.isEmpty() ? lock : ownLock) + QLatin1Char('|');
    }
    return entries;
}

} // namespace

void PrepareRowAttributes(const XmlNode &root)
{
    const GridDocument document(root);
    std::vector<Kind> columns;
    for (const XmlNode &column : document.columns()) {
        // Unlike a computed column it gets no entry at all.
        if (GridDocument::isAttributeColumn(column))
            continue; // no column of the table
        if (GridDocument::isFormulaColumn(column)) {
            columns.push_back(Kind::Computed); // has no value in the rows
            continue;
        }
        const QString io = GetAttributeString(column, QStringLiteral("IO"));
        columns.push_back(io == QLatin1String("G") ? Kind::Style : io == QLatin1String("M") ? Kind::Lock : Kind::Data);
    }
    // Without a style or lock column the rows stay untouched.
    if (std::all_of(
            columns.begin(), columns.end(), [](Kind kind) { return kind == Kind::Data || kind == Kind::Computed; }))
        return;
    for (const XmlNode &row : document.rows()) {
        const Entries entries =
            entriesOf(columns, GridDocument::values(GetAttributeString(row, QStringLiteral("Fld"))));
        SetAttributeString(row, QStringLiteral("FldStyle"), entries.styles);
        SetAttributeString(row, QStringLiteral("RowAttributes"), entries.attributes);
    }
}
