#pragma once

#include "xml_node.h"

// How all code of this system reads and writes XML nodes. Attributes of hosts may bear names that XML does not allow
// ("VOL#", "A/B"): GetAttributeString and SetAttributeString store them under the name that common/text/name_markers.h
// gives them. All others take names as they are.
// Reading an empty node is a quiet case; changing one is logged and raised as an error.

// Empty when missing. Line breaks always come back as CR LF.
QString GetAttributeString(const XmlNode &node, const QString &name);
void SetAttributeString(XmlNode node, const QString &name, const QString &value);

void RemoveAttribute(XmlNode node, const QString &name);
XmlNode GetAttributeNode(const XmlNode &node, const QString &name);

XmlNode CreateChildElement(XmlNode parent, const QString &name);
XmlNode CreateFirstChildElement(XmlNode parent, const QString &name);
void RemoveAllChildren(XmlNode node);

// The text of the first node that the path selects, even when it is empty; else the attribute of that name; else the
// default.
QString GetNodeValueDef(const XmlNode &node, const QString &path, const QString &defaultValue);

int GetChildCount(const XmlNode &node);

// The node's text. A bare declaration in it is replaced by the given one, which names the encoding.
QString GetNodeXml(const XmlNode &node, const QString &declaration);

// How many levels of nodes that the path selects stand below each other.
int GetMaxNodeDepth(const XmlNode &node, const QString &path);
