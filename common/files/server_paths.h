#pragma once

#include <QMutex>
#include <QSet>
#include <QString>

// Paths may lead to file servers ("\\server\share"), and asking for a file of one that does not answer holds the
// program up for a long time. So a server is tried before each question about its files, and one that did not answer is
// not tried again.
class tServerPath
{
public:
    explicit tServerPath(quint16 port = 445); // of file sharing

    // Whether the servers in a list of paths answer; the last one decides. Paths without a server always do.
    bool checkPath(const QString &pathList, QChar separator = u'|');

    QSet<QString> deniedServers() const;

private:
    bool answers(const QString &server);

    const quint16 m_port;
    mutable QMutex m_lock;
    QSet<QString> m_deniedServers; // until the program ends
};

// The one of this program.
tServerPath &serverPaths();
