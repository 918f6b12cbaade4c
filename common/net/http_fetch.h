#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>
#include <functional>
#include <stop_token>

// Fetches something over HTTP or HTTPS and blocks its caller meanwhile; needs no event loop. Servers have to prove who
// they are, and a redirect never leaves a protected connection. Everything that keeps the whole answer from arriving
// raises toolkit::Error, an error status too.
struct HttpFetch
{
    QString url;
    QStringList headers = {}; // "Name: value"
    int connectMilliseconds = 60'000;
    int silentSeconds = 60; // a server that sends nothing for so long is given up
    // Called when the transfer begins (0 received) and as it goes on. The total is 0 when it was not announced.
    std::function<void(qint64 received, qint64 total)> progress = {};
    std::stop_token stop = {}; // gives up, from any thread

    QByteArray toBytes() const;
    // The file gets its name, and replaces an older one, when all has arrived.
    void toFile(const QString &path) const;
};
