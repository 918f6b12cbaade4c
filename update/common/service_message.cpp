#include "service_message.h"

#include <QJsonDocument>
#include <QJsonObject>

using namespace Qt::StringLiterals;

QByteArray ServiceMessage::toBytes() const
{
    QJsonObject texts;
    for (auto value = values.begin(); value != values.end(); ++value)
        texts[value.key()] = value.value();
    return QJsonDocument({{u"id"_s, id}, {u"values"_s, texts}}).toJson(QJsonDocument::Compact);
}

std::optional<ServiceMessage> ServiceMessage::fromBytes(const QByteArray &bytes)
{
    const QJsonObject object = QJsonDocument::fromJson(bytes).object();
    const QJsonValue texts = object[u"values"_s];
    if (!object[u"id"_s].isString() || !texts.isObject())
        return std::nullopt;
    ServiceMessage message{object[u"id"_s].toString(), {}};
    const QJsonObject values = texts.toObject();
    for (auto value = values.begin(); value != values.end(); ++value) {
        if (!value->isString())
            return std::nullopt;
        message.values[value.key()] = value->toString();
    }
    return message;
}
