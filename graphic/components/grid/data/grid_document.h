#pragma once

#include "common/xml/xml_node.h"

#include <QStringList>

// The document in which tables travel: columns under "Griglia", rows under "Righe". Everything that reads or writes one
// goes through here.
class GridDocument
{
public:
    // The columns may stand below another element than the root, as those of a related table do.
    explicit GridDocument(const XmlNode &root, const XmlNode &start = {});

    // What the document describes, in order; an attribute column has no values in it.
    QList<XmlNode> columns() const;
    // The rows of a table, or the nodes of a tree that carry values.
    QList<XmlNode> rows() const;

    static bool isAttributeColumn(const XmlNode &column);
    static bool isFormulaColumn(const XmlNode &column);

    // The values of a row, one for each column without a formula. A bar inside a value travels as a marker.
    static QStringList values(const QString &fields);
    static QString fields(const QStringList &values);

private:
    XmlNode m_root;
    XmlNode m_start;
};
