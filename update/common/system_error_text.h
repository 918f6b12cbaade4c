#pragma once

#include <QString>

// The system's own words for one of its error codes; empty when it has none, "Unknow 0" for 0.
QString GetSystemErrorText(int code);
