#pragma once

#include "common/xml/xml_node.h"

#include <QString>

class tSchedaTabSheet;

// How the function that a section sends for its data is put together.

// Several functions of one section travel as one text, with this between them: "$_$" unless the host has another
// character for the dollar.
QString functionSeparator();

// Values that the user typed stand in the INPUT group as K1 … K6. Where an object names its place ("[K1]"), the value
// moves there.
QString withTypedKeys(const QString &function);

// All functions of an item's data elements.
QString gatherFunctions(const QList<XmlNode> &data);

// Tells the host where the answer goes: " SS(Context(…) CGr(…) ID(…) …)".
QString sectionGroup(tSchedaTabSheet &page, const QString &function);

// A "#" at the start of the text, a group or a field asks the user for a value.
bool asksForInput(const QString &function);
