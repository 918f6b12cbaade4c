#pragma once

#include "card_window_state.h"
#include "common/card/scheda_dom_document.h"

// Documents of a single component (a grid, a chart, a tree …) become a card with one section, so that there is only one
// way to build a window. Cards come back as they are.
QString wrappedCard(const QString &text, const tSchedaDomDocument &document, TKorModulo kind);
