#pragma once

#include <QString>

// Variables that the host keeps for all programs of a session. Main thread; reading waits for the answer.

// Leaves the value alone when the request fails, and empties it while there is no host. A name may also be a reference
// such as "IMG:J1;FUN;F(EXB;X;Y)": then the host runs that function and the answer is its result.
void GetMirVariable(const QString &name, QString &value);
void SetMirVariable(const QString &name, const QString &value);

// Sets a variable "*NAME" for each one of this program's environment.
void UI_SendEnvironmentVariables();

// Whether functions of this component answer with the data of a section ("EXB" a grid, "TRE" a tree …).
bool UI_IsServerFunctionComponent(const QString &component);
