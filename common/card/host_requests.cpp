/*
 * Holds the one set of host callbacks, created empty at the first call and shared by reference.
 */
#include "host_requests.h"

HostRequests &hostRequests()
{
    static HostRequests requests;
    return requests;
}
