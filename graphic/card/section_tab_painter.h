#pragma once

#include "toolkit/tabs/tab_strip.h"

class tSchedaTabSheet;

// How the tab of a section looks: grey until its data are there, and coloured when it is the one in use.
void paintSectionTab(QPainter &painter, const toolkit::TabStrip::Look &look, tSchedaTabSheet &page, bool flat);
int sectionTabWidth(const tSchedaTabSheet &page, const QFont &font);
