#pragma once

#include "common/card/object_key.h"

#include <QString>
#include <array>

// A parsed function string: F(program;function;method) with up to six object groups and the named groups. Fields whose
// group is missing are empty.
struct TRecF
{
    QString Programma, Funzione, Metodo;
    std::array<ObjectKey, 6> objects; // type, parameter and code of the groups 1 to 6
    QString Parametro, G, Wait, Input, SG; // the groups P, G, W, INPUT and SG

    const ObjectKey &object(int number) const { return objects.at(size_t(number - 1)); }
};

TRecF ParseFunzione(const QString &function);
