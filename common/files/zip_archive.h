#pragma once

#include <QList>
#include <QString>

struct zip;

// Zip archives: packages of updates, backups, collected logs. Everything here raises toolkit::Error with a text
// that names the file.

// Packs all that stands below the folder under names relative to it, with empty folders and execute bits; links are
// kept as links. The archive gets its name when it is complete and on the disk. Needs no memory for contents.
void writeZipArchive(const QString &archive, const QString &folder);

// An archive opened for reading.
class ZipArchive
{
public:
    struct Entry
    {
        QString name; // with "/" between its parts, whatever the archive uses
        bool isFolder = false;
        QString fileName() const { return name.section(u'/', -1); } // empty for a folder
    };

    explicit ZipArchive(const QString &path);
    ~ZipArchive();
    ZipArchive(const ZipArchive &) = delete;
    ZipArchive &operator=(const ZipArchive &) = delete;

    // In the archive's order.
    const QList<Entry> &entries() const { return m_entries; }

    // Writes one entry below the folder, with the folders of its name, over an existing file. Archives come from
    // elsewhere: a name that leads out of the folder and a link are refused.
    void extract(qsizetype entry, const QString &folder);

private:
    static void makeFolders(const QString &from, const QString &to);
    void writeFile(qsizetype entry, const QString &path);

    QString m_path;
    zip *m_archive;
    QList<Entry> m_entries;
    QString m_lastFolder; // that an entry was written into
};
