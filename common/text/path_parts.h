#pragma once

#include <QString>

// Makes a text that comes from outside fit to be one part of a path: what separates folders or cannot stand in a
// file name becomes "-", blanks too unless they are kept. Parts that would lead out of the folder (".", "..") do
// not stay either.
QString UI_CleanPathPart(const QString &text, bool keepBlanks);

// For names that are built from several texts: the same characters, blanks and "-" become "_".
QString UI_CleanFileName(const QString &text);
