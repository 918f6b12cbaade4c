#pragma once

#include "common/xml/xml_node.h"

#include <QString>

// The hint on the tab of a section with a cover: its header lines, then its rows as "name:  values". Empty without one.
QString coverText(const XmlNode &cover);
