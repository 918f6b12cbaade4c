#pragma once

#include "toolkit/gridview/grid_filter.h"

class tSchedaDbGrid;

// Filters as setups keep them: entries "CODE;EQ;VALUE" divided by "|". Several conditions on one column are joined by
// the word behind the first: "CODE;GE;10;AND;LE;20". Lists of values are divided by "\".
toolkit::GridFilter filterOfText(const QString &text, const tSchedaDbGrid &grid);
QString textOfFilter(const toolkit::GridFilter &filter, const tSchedaDbGrid &grid);
