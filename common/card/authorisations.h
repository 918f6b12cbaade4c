#pragma once

#include <QString>
#include <vector>

// What the user may do, by element; the host sends the list at the start of a session.
struct TAuthElement
{
    QString Name;
    QString AUA;
    QString Flags; // "1" or "0" for each function, counted from 0
};

class TAuthList : public std::vector<TAuthElement>
{
public:
    const TAuthElement *GetItemByName(const QString &name) const; // in any case of letters
    // Only an explicit "0" forbids: what the list does not mention is allowed.
    bool ItemEnable(const QString &name, int function) const;
};
