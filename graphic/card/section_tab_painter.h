#pragma once

#include "toolkit/tabs/tab_strip.h"

class tSchedaTabSheet;

// How the tab of a section looks: grey until its data are there, and coloured when it is the one in use. Its icon tells
// of a cover, or is the section's own.
void paintSectionTab(QPainter &painter, const toolkit::TabStrip::Look &look, tSchedaTabSheet &page);
int sectionTabWidth(const tSchedaTabSheet &page, const QFont &font);
QRect sectionIconArea(const QRect &tab);
