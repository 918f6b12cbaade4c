#pragma once

#include "step_result.h"

#include <functional>
#include <stop_token>

// One transfer over HTTP or HTTPS into a local file. The file has its name only when it is complete; a failed transfer
// leaves an empty one, so that nobody takes an earlier download for this one.
struct WebDownload
{
    QString baseUrl;
    QString remoteName; // follows the address as it is, in lower case unless `kind` is 3
    int kind = 0;
    QString localFile;
};

struct TransferEvents
{
    std::function<void(qint64 bytes, qint64 total)> progress; // total is 0 while unknown
    std::stop_token stop;
};

StepResult TrasferisceDaWWW(const WebDownload &download, const TransferEvents &events);
