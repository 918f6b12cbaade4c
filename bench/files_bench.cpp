/*
 * Times copying and zipping a generated folder tree against the programs cp and zip. Both
 * benchmarks share one tree in a temporary folder, and their results land beside it under numbered
 * names. The ratio reported is the median of three rounds.
 */
#include "common/files/zip_archive.h"
#include "platform/file_operations.h"
#include "ratio.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

// An installation of 50,000 small files, 1 GB in all, against the system's own tools.
namespace {

class Tree
{
public:
    Tree()
    {
        // Files are slices of this text. The furthest one starts at 49,999 * 20 = 999,980 and has
        // at most 40,999 bytes, so it ends at 1,040,979, within the 1,048,576 bytes that the loop
        // guarantees.
        QByteArray text;
        for (int i = 0; text.size() < 1 << 20; ++i)
            text += QByteArray::number(qHash(i, 0), 36) + (i % 7 ? " " : "<Riga Fld=\"");
        for (int i = 0; i < 50'000; ++i) {
            // As 25 divides 500, this gives 500 folders with 100 files each: file 526 goes to
            // tree/1/26.
            const QString folder = path(QStringLiteral("tree/%1/%2").arg(i % 25).arg(i % 500));
            QDir().mkpath(folder);
            QFile file(folder + QStringLiteral("/%1").arg(i));
            if (file.open(QIODevice::WriteOnly))
                file.write(text.constData() + i * 20, 1000 + i * 7919 % 40'000);
        }
    }
    QString path(const QString &name) const { return m_folder.filePath(name); }

private:
    QTemporaryDir m_folder;
};

Tree &tree()
{
    static Tree tree;
    return tree;
}

void run(const QString &program, const QStringList &arguments)
{
    QProcess process;
    // The arguments name files relative to the temporary folder.
    process.setWorkingDirectory(tree().path({}));
    process.start(program, arguments);
    // -1 waits without a limit; the default of 30 seconds could end the wait before the program is
    // done.
    process.waitForFinished(-1);
}

// Each round writes to new names: deleting the last copies would count as work.
constexpr int Rounds = 3;

void copyTree(benchmark::State &state)
{
    int bare = 0, ours = 0;
    reportRatio(
        state, 1.3,
        [&] {
            run("cp", {"-a", "tree", QStringLiteral("bare%1").arg(++bare)});
        },
        [&] {
            platform::FileOperations::copyTree(tree().path("tree"), tree().path(QStringLiteral("copy%1").arg(++ours)));
        });
}
BENCHMARK(copyTree)->UseManualTime()->Iterations(Rounds)->Unit(benchmark::kMillisecond);

void packTree(benchmark::State &state)
{
    int bare = 0, ours = 0;
    reportRatio(
        state, 1.2,
        [&] {
            run("zip", {"-q", "-r", QStringLiteral("bare%1.zip").arg(++bare), "tree"});
        },
        [&] { writeZipArchive(tree().path(QStringLiteral("packed%1.zip").arg(++ours)), tree().path("tree")); });
}
BENCHMARK(packTree)->UseManualTime()->Iterations(Rounds)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
