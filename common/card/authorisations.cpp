/*
 * Finds an element by name, then reads a single character of its flags.
 */
#include "authorisations.h"

#include <algorithm>

const TAuthElement *TAuthList::GetItemByName(const QString &name) const
{
    const auto found = std::find_if(begin(), end(),
        [&name](const TAuthElement &element) { return element.Name.compare(name, Qt::CaseInsensitive) == 0; });
    return found == end() ? nullptr : &*found;
}

bool TAuthList::ItemEnable(const QString &name, int function) const
{
    const TAuthElement *element = GetItemByName(name);
    // With flags "10", function 5 gives an empty text, which is not "0", so the function is
    // allowed.
    return !element || element->Flags.mid(function, 1) != u"0";
}
