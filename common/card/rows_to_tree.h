#pragma once

#include "scheda_dom_document.h"

// How the data of a section is laid out: rows of a grid, or nested objects of a tree.
enum class XmlDataLayout { Rows, Objects, Other };

XmlDataLayout GetXmlDataLayout(const tSchedaDomDocument &Doc);

struct tXmlConversion
{
    QString Group; // codes of the columns to group by, outermost first, separated by "|"
};

// Turns rows into nested objects, so that a tree can show them. The first row of a group is the group's object, its
// other rows stand below it; a group that is divided further holds groups only, and each row stands in one of them.
tSchedaDomDocument ConvertXmlStyle(const tSchedaDomDocument &Doc, const tXmlConversion &Conversion);
