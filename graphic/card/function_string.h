#pragma once

#include "common/card/object_key.h"

#include <QString>
#include <array>

// A parsed function string: F(program;function;method), up to six object groups and the named groups.
struct TRecF
{
    QString Programma, Funzione, Metodo;
    std::array<ObjectKey, 6> objects; // type, parameter and code of the groups 1 to 6
    QString P, G, W, K, Input, Notify, SG, SS, TO;

    const ObjectKey &object(int number) const { return objects.at(size_t(number - 1)); }
};

// Never keeps anything of an earlier parse. What is not a function string gives an empty record.
TRecF ParseFunzione(const QString &function);
