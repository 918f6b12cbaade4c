#pragma once

#include <QString>
#include <libxml/tree.h>

// Writes a node as hosts expect it: no indentation, empty elements as <a/>, line breaks and tabs in attribute values
// as hexadecimal references (the library writes decimal ones, which peers do not decode).
QString xmlTextOf(xmlNodePtr node, bool withDeclaration);
