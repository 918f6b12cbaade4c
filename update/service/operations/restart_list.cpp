#include "restart_list.h"

#include "platform/file_identity.h"
#include "toolkit/core/error.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QSaveFile>

using namespace Qt::StringLiterals;

namespace {

QString identityOf(const RestartList::Entry &entry)
{
    return platform::fileIdentity(entry.target.isEmpty() ? entry.source : entry.target);
}

void removeSame(QList<RestartList::Entry> &entries, const RestartList::Entry &entry)
{
    entries.removeIf(
        [&](const RestartList::Entry &other) { return other.source == entry.source && other.target == entry.target; });
}

} // namespace

bool RestartList::Entry::isOutdated() const
{
    return identityOf(*this) != identity;
}

RestartList::RestartList(const QString &path)
    : m_path(path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return;
    const QJsonArray entries = QJsonDocument::fromJson(file.readAll()).array();
    for (const QJsonValue &entry : entries) {
        m_entries.append({entry[u"source"_s].toString(), entry[u"target"_s].toString(), entry[u"replace"_s].toBool(),
            entry[u"identity"_s].toString()});
    }
}

QList<RestartList::Entry> RestartList::entries() const
{
    std::lock_guard guard(m_lock);
    return m_entries;
}

void RestartList::add(Entry entry)
{
    entry.identity = identityOf(entry);
    std::lock_guard guard(m_lock);
    removeSame(m_entries, entry);
    m_entries.append(entry);
    save();
}

void RestartList::remove(const Entry &entry)
{
    std::lock_guard guard(m_lock);
    removeSame(m_entries, entry);
    save();
}

void RestartList::save() const
{
    QJsonArray entries;
    for (const Entry &entry : m_entries) {
        entries.append(QJsonObject{{u"source"_s, entry.source}, {u"target"_s, entry.target},
            {u"replace"_s, entry.replaceTarget}, {u"identity"_s, entry.identity}});
    }
    QSaveFile file(m_path);
    if (!file.open(QFile::WriteOnly) || file.write(QJsonDocument(entries).toJson()) < 0 || !file.commit())
        throw toolkit::Error(m_path + u": "_s + file.errorString());
}
