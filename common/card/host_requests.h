#pragma once

#include <QString>
#include <functional>

// How the common library reaches the host. It has no link of its own: the program puts these in when it starts, and
// until then every request has an empty answer.

struct HostRequest
{
    QString id; // names the kind of call; ids with "I_" in front get shorter time-outs while the host is slow
    QString function;
    QString xml = {};
    int seconds = 0; // to wait; 0 is about four, 999 without limit
    bool trace = false; // note it in the communication log
    QString objects = {}; // ten fields of objects, blank ones when empty
};
using tSyncCall = std::function<QString(const HostRequest &)>;

struct HostRequests
{
    tSyncCall syncCall; // waits for the answer
    tSyncCall commandFun; // does not wait
    std::function<QString(const QString &xml)> callServiceInternal; // runs a service that the host answered with
};

// Main thread.
HostRequests &hostRequests();

// A direct answer is addressed to the request; for an indirect one the host runs an action, whose function finds back
// to the request.
enum tSynchTypeRequest { strDirect, strIndirect };
