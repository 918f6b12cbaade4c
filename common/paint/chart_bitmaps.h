#pragma once

#include "colours.h"

#include <QImage>
#include <QSize>

// Small charts in grid cells, images and buttons, drawn from a text of lines that "\\" (two backslashes) separates.
// percent greys the drawing: so much of mixColour goes into every colour. "BCOLOR;colour" sets the background.

// Bars beside each other, and what stands on them. Several such items, separated by "\\AND\\" or "|", are drawn over
// each other.
//   colour;30            a part that ends at 30 % of the width; *NONE;50 leaves a gap up to there
//   HEIGHT;50;100        heights of the lines in percent, the last one for all that follow
//   SHAPE;TRIR;80        CIRCLE, TRIL, TRIR in place of plain bars, with the length of the triangles in percent
//   DIV;40;colour;2      a line at 40 %; SEP;40;colour;2;70 one that is 70 % high; ARW;40;colour an arrow
//   GRID;5               a scale with five divisions
QImage UI_CreateChartBitmap(const QString &spec, QSize size, BgrColour mixColour, int percent);

// The first line is the size of the pie in percent, each further one the value of a slice.
QImage UI_CreatePieBitmap(const QString &spec, QSize size, BgrColour mixColour, int percent);
