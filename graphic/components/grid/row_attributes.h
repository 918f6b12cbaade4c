#pragma once

#include "common/xml/xml_node.h"

// Some columns show nothing themselves: they say in which style the cells behind them stand ("G"), or that these are
// locked ("M"). Before a table is loaded, each row of its document gets both as attributes, with an entry for each
// column.
void PrepareRowAttributes(const XmlNode &root);
