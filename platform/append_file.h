#pragma once

#include <QByteArray>
#include <QString>

namespace platform {

// A file that is opened, written to at its end and closed again, for every line of a log: asks the system for no more
// than that.
class AppendFile
{
public:
    explicit AppendFile(const QString &path); // made when it is missing
    ~AppendFile();
    AppendFile(const AppendFile &) = delete;
    AppendFile &operator=(const AppendFile &) = delete;

    bool isOpen() const { return m_file >= 0; }
    qint64 size() const;
    bool write(const QByteArray &bytes);

private:
    qintptr m_file = -1;
};

} // namespace platform
