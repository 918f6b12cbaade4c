#pragma once

#include <QMap>
#include <QString>
#include <QVariant>

namespace platform {

// The settings that a system keeps for its own parts: the registry. Keys are paths of names; their values are texts,
// numbers and lists of texts.
class SettingsStore
{
public:
    virtual ~SettingsStore() = default;

    virtual bool hasKey(const QString &key) const = 0;
    virtual bool createKey(const QString &key) = 0;
    // Invalid when there is no such value.
    virtual QVariant value(const QString &key, const QString &name) const = 0;
    // Raises std::runtime_error when it cannot be written.
    virtual void setValue(const QString &key, const QString &name, const QVariant &value) = 0;

    // Null where the system has no registry.
    static SettingsStore *ofSystem();
};

// A registry in memory, for tests.
class MemorySettings : public SettingsStore
{
public:
    bool hasKey(const QString &key) const override { return m_keys.contains(key); }
    bool createKey(const QString &key) override;
    QVariant value(const QString &key, const QString &name) const override { return m_keys.value(key).value(name); }
    void setValue(const QString &key, const QString &name, const QVariant &value) override;

private:
    QMap<QString, QMap<QString, QVariant>> m_keys;
};

} // namespace platform
