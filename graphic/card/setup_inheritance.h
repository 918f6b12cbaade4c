#pragma once

#include "common/xml/xml_node.h"

class tSchedaTabSheet;

// Completes a setup with the attributes of the one that it names as its parent, and that one's with its own; own
// attributes always win.
void NormalizeSetupNode(XmlNode node, const tSchedaTabSheet &page, int depth = 0);
