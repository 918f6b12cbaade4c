/*
 * Regroups the flat rows of a grid document into nested Oggetto elements. ConvertXmlStyle copies
 * the Griglia element, collects the Fld texts of the rows and resolves the group codes to field
 * positions. appendGroups then recurses, one column to a level, and lets divide split the rows it
 * was given. A row travels as undivided text; a field is cut out just to find its group.
 */
#include "rows_to_tree.h"

#include "common/log/guarded.h"
#include "common/text/fields.h"
#include "common/xml/xml_attributes.h"

#include <QHash>

namespace {

const QChar Separator = u'|';

// One column to group by. A code that names no column groups all rows under an empty value.
struct GroupColumn
{
    int field = 0; // counted from 1
    QString type;
    QString parameter;
};

struct Group
{
    QString value;
    QStringList rows; // their fields, as in the document
};

QList<GroupColumn> groupColumns(const tSchedaDomDocument &document, const QString &codes)
{
    // The place of a Colonna in this list is taken as the place of its field in a row, so both
    // must follow the same order.
    const QList<XmlNode> columns = document.node().select(QStringLiteral("//Colonna"));
    QList<GroupColumn> result;
    for (const QString &code : entriesUntilEmpty(codes, Separator)) {
        // Added before the search, so a code without a column still takes up its level, with field
        // 0.
        GroupColumn &group = result.emplaceBack();
        for (int i = 0; i < columns.size() && !group.field; ++i) {
            if (GetAttributeString(columns.at(i), QStringLiteral("Cod")) == code) {
                // A set field ends the loop, so the first of several equal codes wins.
                // "J1PATHFILE" is split into type "J1" and parameter "PATHFILE".
                const QString object = GetAttributeString(columns.at(i), QStringLiteral("Ogg"));
                group = {i + 1, object.left(2), object.mid(2)};
            }
        }
    }
    return result;
}

// In the order in which their values first appear.
QList<Group> divide(const QStringList &rows, int field)
{
    QList<Group> groups;
    QHash<QString, qsizetype> places;
    for (const QString &row : rows) {
        const QString value = field ? UI_ExtractString(row, field, Separator) : QString();
        if (!places.contains(value)) {
            places.insert(value, groups.size());
            groups.append({value, {}});
        }
        groups[places.value(value)].rows << row;
    }
    return groups;
}

XmlNode appendObject(XmlNode parent, const QString &row, const GroupColumn &column, const QString &value)
{
    const XmlNode object = CreateChildElement(parent, QStringLiteral("Oggetto"));
    // A null row stands for a group that is divided further; it gets no Fld.
    if (!row.isNull())
        SetAttributeString(object, QStringLiteral("Fld"), row);
    SetAttributeString(object, QStringLiteral("Tipo"), column.type);
    SetAttributeString(object, QStringLiteral("Parametro"), column.parameter);
    SetAttributeString(object, QStringLiteral("Codice"), value);
    SetAttributeString(object, QStringLiteral("Testo"), value);
    return object;
}

// Rows "A|1", "A|2" and "B|3" grouped by the first column alone give an object for "A|1" with
// "A|2" below it, and another for "B|3".
void appendGroups(const XmlNode &parent, const QStringList &rows, const QList<GroupColumn> &columns, int level)
{
    const GroupColumn &column = columns.at(level);
    for (const Group &group : divide(rows, column.field)) {
        if (level + 1 < columns.size()) {
            appendGroups(appendObject(parent, QString(), column, group.value), group.rows, columns, level + 1);
            continue;
        }
        // divide makes no group without a row, so there is a first one.
        const XmlNode first = appendObject(parent, group.rows.first(), column, group.value);
        for (const QString &row : group.rows.mid(1))
            appendObject(first, row, column, group.value);
    }
}

} // namespace

XmlDataLayout GetXmlDataLayout(const tSchedaDomDocument &Doc)
{
    // Rows win when the root has both kinds of children.
    if (Doc.root().child(QStringLiteral("Righe")))
        return XmlDataLayout::Rows;
    return Doc.root().child(QStringLiteral("Oggetto")) ? XmlDataLayout::Objects : XmlDataLayout::Other;
}

tSchedaDomDocument ConvertXmlStyle(const tSchedaDomDocument &Doc, const tXmlConversion &Conversion)
{
    return guarded("ConvertXmlStyle", [&] {
        tSchedaDomDocument result;
        XmlNode base = result.setRoot(QStringLiteral("Base"));
        base.appendCopy(Doc.root().child(QStringLiteral("Griglia")));
        QStringList rows;
        for (const XmlNode &row : Doc.node().select(QStringLiteral("//Riga")))
            rows << GetAttributeString(row, QStringLiteral("Fld"));
        const QList<GroupColumn> columns = groupColumns(Doc, Conversion.Group);
        // appendGroups needs at least one column; without group codes the result holds no rows.
        if (!columns.isEmpty())
            appendGroups(base, rows, columns, 0);
        return result;
    });
}
