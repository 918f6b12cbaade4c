#pragma once

#include <QtGlobal>

// Tells the peer that nothing more will come, while the connection can still be read.
void closeForWriting(qintptr socket);
