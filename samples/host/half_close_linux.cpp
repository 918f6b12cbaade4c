/*
 * Shuts down the sending direction of a connected socket's descriptor.
 */
#include "half_close.h"

#include <sys/socket.h>

void closeForWriting(qintptr socket)
{
    shutdown(int(socket), SHUT_WR);
}
