#include "compile_batch.h"
#include "folder_listing.h"

#include <QCoreApplication>
#include <QDir>
#include <cstdio>

int main(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    QString folder = QDir::currentPath();
    const QStringList entries = entriesWithoutExtension(folder);
    if (!writeListing(folder + QStringLiteral("/dirs.txt"), entries)) {
        std::fprintf(stderr, "Assertion failed: dirs\n");
        return 1;
    }
    for (const QString &entry : entries) {
        constexpr int LongestPath = 254;
        if (entry.size() > LongestPath)
            break;
        // A plain file leaves the folder as it was, whose sources are then compiled once more.
        if (QFileInfo(entry).isDir())
            folder = entry;
        compileFolder(folder);
    }
    return 0;
}
