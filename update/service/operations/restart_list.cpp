#include "restart_list.h"

#include "toolkit/core/error.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QSaveFile>

using namespace Qt::StringLiterals;

RestartList::RestartList(const QString &path)
    : m_path(path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return;
    const QJsonArray entries = QJsonDocument::fromJson(file.readAll()).array();
    for (const QJsonValue &entry : entries)
        m_entries.append({entry[u"source"_s].toString(), entry[u"target"_s].toString(), entry[u"replace"_s].toBool()});
}

QList<RestartList::Entry> RestartList::entries() const
{
    std::lock_guard guard(m_lock);
    return m_entries;
}

void RestartList::add(const Entry &entry)
{
    std::lock_guard guard(m_lock);
    m_entries.append(entry);
    save();
}

void RestartList::forget(const QString &changedFile)
{
    std::lock_guard guard(m_lock);
    if (m_entries.removeIf([&](const Entry &entry) { return entry.changedFile() == changedFile; }) > 0)
        save();
}

void RestartList::save() const
{
    QJsonArray entries;
    for (const Entry &entry : m_entries) {
        entries.append(
            QJsonObject{{u"source"_s, entry.source}, {u"target"_s, entry.target}, {u"replace"_s, entry.replaceTarget}});
    }
    QSaveFile file(m_path);
    if (!file.open(QFile::WriteOnly) || file.write(QJsonDocument(entries).toJson()) < 0 || !file.commit())
        throw toolkit::Error(m_path + u": "_s + file.errorString());
}
