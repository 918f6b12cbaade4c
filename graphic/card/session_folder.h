#pragma once

#include <QString>

// The work folder of this session of the program: pictures, data of sections. It is deleted at the end. Ends without a
// separator.
QString sessionFolder();
