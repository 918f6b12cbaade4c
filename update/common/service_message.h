#pragma once

#include <QByteArray>
#include <QMap>
#include <QString>
#include <optional>

// What travels between the upgrade service and the programs that ask it: named texts, and an identifier that the
// answer repeats.
struct ServiceMessage
{
    QString id;
    QMap<QString, QString> values;

    QByteArray toBytes() const;
    // None when the bytes are no message.
    static std::optional<ServiceMessage> fromBytes(const QByteArray &bytes);
};
