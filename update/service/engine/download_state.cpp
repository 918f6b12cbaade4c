#include "download_state.h"

#include "update/service/operations/service_log.h"

#include <QFile>

using namespace Qt::StringLiterals;

bool DownloadState::begin()
{
    std::lock_guard guard(m_lock);
    if (m_running)
        return false;
    m_running = true;
    m_complete = false;
    m_files = {};
    return true;
}

void DownloadState::end()
{
    std::lock_guard guard(m_lock);
    m_running = false;
}

void DownloadState::complete(const Files &files)
{
    std::lock_guard guard(m_lock);
    m_files = files;
    m_complete = true;
}

bool DownloadState::received(qint64 bytes, qint64 total)
{
    constexpr std::chrono::milliseconds betweenReports(500);
    std::lock_guard guard(m_lock);
    m_bytes = bytes;
    m_total = total;
    const auto now = std::chrono::steady_clock::now();
    if (now - m_lastReport < betweenReports)
        return false;
    m_lastReport = now;
    return true;
}

void DownloadState::transferEnded()
{
    std::lock_guard guard(m_lock);
    m_bytes = 0;
}

StepResult DownloadState::question(bool doingBackup)
{
    std::lock_guard guard(m_lock);
    if (doingBackup)
        return {false, u"Doing backup"_s};
    const QString unusable = m_complete ? unusableFiles() : QString();
    if (!unusable.isEmpty()) {
        m_complete = false;
        m_files = {};
        m_bytes = 0;
        return {false, unusable};
    }
    if (m_complete)
        return {true, u"Download completed successfully -> 0 0"_s};
    if (m_bytes > 0)
        return {false, progressText(m_bytes, m_total)};
    return {false, m_running ? u"Waiting server for download"_s : u"NO-Download"_s};
}

QString DownloadState::progressText(qint64 bytes, qint64 total)
{
    // The launcher reads the numbers from the 22nd character on.
    return u"Download in progress %1/%2"_s.arg(bytes).arg(total);
}

QString DownloadState::unusableFiles() const
{
    logStep(u"dest: "_s + m_files.package);
    logStep(u"desVer: "_s + m_files.version);
    logStep(u"desMd5: "_s + m_files.checksum);
    const QString files[] = {m_files.package, m_files.version, m_files.checksum};
    for (const QString &file : files) {
        if (file.trimmed().isEmpty())
            return u"NO-Download: no files"_s;
    }
    for (const QString &file : files) {
        if (!QFile::exists(file))
            return u"Parameter dest or desVer or fdesMd5 does not exist"_s;
    }
    return {};
}
