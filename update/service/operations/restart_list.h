#pragma once

#include <QList>
#include <QString>
#include <mutex>

// What could not be done because a file was locked, kept in a file until the service next starts.
class RestartList
{
public:
    struct Entry
    {
        QString source;
        QString target = {}; // empty: the source is deleted, else moved there
        bool replaceTarget = false;

        QString changedFile() const { return target.isEmpty() ? source : target; }
    };

    explicit RestartList(const QString &path);

    QList<Entry> entries() const;
    // Both raise toolkit::Error when the list cannot be written.
    void add(const Entry &entry);
    // The file is as it should be: what was still to happen to it must not happen any more.
    void forget(const QString &changedFile);

private:
    void save() const;

    QString m_path;
    mutable std::mutex m_lock;
    QList<Entry> m_entries;
};
