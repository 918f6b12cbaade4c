#pragma once

#include "common/xml/xml_node.h"

#include <QString>

class tSchedaTabSheet;

// Data that the card document carries itself. They go the way of an answer, so a section is built in one manner only.
struct InlineData
{
    QString text; // a complete document; empty when there are none
    QString function; // that produced them, when the section names none itself
    bool hasSearch = false;
};
InlineData inlineSectionData(tSchedaTabSheet &page, const QString &tag, const QList<XmlNode> &data);

// The functions of a section that plays them itself, as its data. Empty without one.
QString functionsToPlay(const QList<XmlNode> &data);

// For the debug views: the given nodes as a text section.
QString asTextSection(const QList<XmlNode> &nodes);
