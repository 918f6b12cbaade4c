#pragma once

#include <QString>

// Numbers written by masks such as "#,###.00", right-aligned below each other as on the host's screens.

enum class MaskSeparators {
    Everywhere, // one thousands separator in the mask puts them between all groups
    WhereMasked // only where the mask has one
};

// Pads with blanks to the width of the mask before its decimal separator, and with zeros to its decimals. The mask has
// the separators of the user's locale.
QString UI_FormatNum(const QString &mask, MaskSeparators separators, double value);

// The mask of a host's edit word ("'   .   . 0 ,  -'"), with "," for thousands and "." for decimals. Without a word it
// comes from length and decimals.
QString UI_EditWordToMask(const QString &editWord, const QString &length, const QString &decimals);
// The same for fields that may hold texts: without decimals only the edit word counts, with its blanks.
QString UI_EditWordToMaskDec(const QString &editWord, const QString &length, const QString &decimals);
