/*
 * Finds out whether a file server answers by connecting to its port, and remembers the ones that
 * did not. The lock covers only the set and is not held while connecting, so a slow server does
 * not block threads that merely read the set.
 */
#include "server_paths.h"

#include "common/text/fields.h"

#include <QTcpSocket>

namespace {

constexpr int ConnectMilliseconds = 5000;

}

tServerPath::tServerPath(quint16 port)
    : m_port(port)
{
}

bool tServerPath::checkPath(const QString &pathList, QChar separator)
{
    bool result = true;
    for (const QString &path : entriesUntilEmpty(QString(pathList).replace(u'/', u'\\'), separator)) {
        // "\\server\share" splits into "", "", "server" and "share", so the server is the third
        // field.
        const QString server = UI_ExtractString(path, 3, u'\\');
        // A local path leaves the result as it is: after a dead server, "C:\b" does not turn it
        // back to true.
        if (path.startsWith(QLatin1String("\\\\")) && !server.isEmpty())
            result = answers(server);
    }
    return result;
}

QSet<QString> tServerPath::deniedServers() const
{
    QMutexLocker guard(&m_lock);
    return m_deniedServers;
}

bool tServerPath::answers(const QString &server)
{
    if (deniedServers().contains(server))
        return false;
    QTcpSocket socket;
    socket.connectToHost(server, m_port);
    const bool connected = socket.waitForConnected(ConnectMilliseconds);
    if (!connected) {
        QMutexLocker guard(&m_lock);
        m_deniedServers.insert(server);
    }
    return connected;
}

tServerPath &serverPaths()
{
    static tServerPath paths;
    return paths;
}
