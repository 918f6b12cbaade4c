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
        QString identity = {}; // of the file that will go; set by `add`

        // The file that was to go has been replaced by another one since, which must stay.
        bool isOutdated() const;
    };

    explicit RestartList(const QString &path);

    QList<Entry> entries() const;
    // Both raise toolkit::Error when the list cannot be written.
    void add(Entry entry); // in place of an earlier one for the same files
    void remove(const Entry &entry);

private:
    void save() const;

    QString m_path;
    mutable std::mutex m_lock;
    QList<Entry> m_entries;
};
