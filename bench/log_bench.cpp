/*
 * Times 200 log lines against opening a file, appending 120 bytes and closing it again for each
 * line. The log folder is set to a temporary one before the first line is written, and the bare
 * file lies in the same folder, so both write to the same disk.
 */
#include "common/log/log_files.h"
#include "common/log/log_writer.h"
#include "ratio.h"

#include <QCoreApplication>
#include <QFile>
#include <QTemporaryDir>

namespace {

constexpr int Lines = 200; // a time that can be measured

void appendToAFile(const QString &path, const QByteArray &line)
{
    QFile file(path);
    if (file.open(QIODevice::Append))
        file.write(line);
}

void logLine(benchmark::State &state)
{
    QTemporaryDir folder;
    setLogFolder(folder.path() + "/");
    const QByteArray bareLine(120, 'x');
    reportRatio(
        state, 1.5,
        [&] {
            for (int i = 0; i < Lines; ++i)
                appendToAFile(folder.path() + "/bare", bareLine);
        },
        [] {
            for (int i = 0; i < Lines; ++i)
                WriteLogLine({.recordType = "INFO", .description = "TMainForm.FormCreate", .data = "a line of a log"});
        });
}
BENCHMARK(logLine)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
