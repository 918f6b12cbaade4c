#pragma once

#include <QString>
#include <functional>

// Texts of cards and screens name values in square brackets: "[CITY]", or a part of one, "[CITY:from:length]". What a
// name means is up to the component; this is the one walk over such a text.

struct Reference
{
    QString text; // all between the brackets; pairs of brackets inside it are part of it
    QString name; // without the part
    int from = 0; // counted from 1; 0: the whole value
    int length = 0; // 0: up to its end

    QString partOf(const QString &value) const;
};

struct ReferenceValue
{
    enum Use {
        Insert,
        InsertAndExpand, // it may hold references itself; those to a name that it stands for count as empty
        KeepReference, // an unknown name stays as it is
        End // and so does the rest of the text
    };
    QString value;
    Use use = Insert;
};

using ReferenceResolver = std::function<ReferenceValue(const Reference &reference)>;

// Replaces the references from left to right.
QString expandReferences(const QString &text, const ReferenceResolver &resolve);
