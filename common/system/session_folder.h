#pragma once

#include <QString>

// The work folder of this session of the program: pictures, data of sections. It is private to the user and goes when
// the session ends. Ends without a separator.
QString sessionFolder();

// Nothing while no session is known: the folder is then shared by all that run.
void deleteSessionFolder();
