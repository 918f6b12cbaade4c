#pragma once

#include "common/text/named_values.h"

#include <memory>

// What a grid document says of one row beside its values.
struct tRowInfo
{
    bool Selected = false; // marked by the user
    QString fStyle;
    QString fRowStyle; // a style for each field
    QString fRowAttributes; // groups for each column, columns divided by "|": "ReadOnly(0)|ReadOnly(1)"
    int fHeight = -1; // none given
    NamedValues J4List; // the values that are shown as pictures, by column code

    QString GetReadOnly(int column) const; // counted from 0; empty when the row does not say
};

class tRowsInfo : public std::vector<std::unique_ptr<tRowInfo>>
{
public:
    tRowInfo *LastSelected = nullptr; // where a range of marks begins
};
