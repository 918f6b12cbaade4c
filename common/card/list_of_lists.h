#pragma once

#include <QObject>
#include <QPointer>
#include <vector>

// Groups of components that share something, each under a key and led by its first member. Owns no member. Main thread.
class tListofLists
{
public:
    using Objects = std::vector<QPointer<QObject>>;

    int AddObjects(const QString &key, const Objects &objects); // the place of the new group
    int GetCount() const { return int(m_groups.size()); }
    QString GetKey(int index) const;
    Objects GetObjects(int index) const; // empty when there is none
    QObject *GetMainObject(int index) const; // none when it is gone

    void DeleteObjects(int index);
    void RemoveObjects(const QObject *mainObject); // the first group that it leads

private:
    struct Group
    {
        QString key;
        Objects objects;
    };
    bool has(int index) const { return index >= 0 && index < GetCount(); }

    std::vector<Group> m_groups;
};
