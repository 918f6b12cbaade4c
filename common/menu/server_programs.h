#pragma once

#include "common/card/object_key.h"

// Objects of type "TA" with a parameter "MEA…" are programs of the server. The call that runs one; empty for others.
inline QString serverProgramCall(const ObjectKey &object)
{
    const bool isProgram = object.type == u"TA" && object.parameter.startsWith(u"MEA");
    return isProgram ? QString(u"M(EMU;ESE;AZI) 1(" + object.toText() + u')') : QString();
}
