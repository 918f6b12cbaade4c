#pragma once

#include "common/text/named_values.h"

// The variables of a section, of a card or of the whole client. Which store a name is looked up in is the card's rule.
using tMirvalVariables = NamedValues;
