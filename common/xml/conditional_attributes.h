#pragma once

#include "xml_node.h"

// Screen formats attach conditions to their fields, which test indicators: flags that a host program sets, written as
// a text of "0" and "1" counted from 1.

// Settles the conditions of all nodes below this one. Each "Condizioni" element is replaced by the attribute
// "Attributi" of its parent: the codes in force, separated by commas ("NV": not visible).
void ImpostaAttributi(const XmlNode &node, const QString &indicators);

// Tests a condition such as "(01N02)OR(03)": indicator 1 on and 2 off, or 3 on. An empty condition holds; without
// indicators every condition does.
bool EvaluateIndicatorCondition(const QString &condition, const QString &indicators);
