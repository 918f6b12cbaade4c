#pragma once

#include "update/service/operations/step_result.h"

#include <chrono>
#include <mutex>

// The one download that the service makes at a time, and what came of the last one. Used by the download itself and by
// all clients that ask how far it is.
class DownloadState
{
public:
    struct Files // of an update, as they lie on this computer
    {
        QString package;
        QString version;
        QString checksum;
    };

    // False while another download runs; else that one has to call end.
    bool begin();
    void end();

    // The package has arrived. Clients are told so until one of the files is missing or another download begins.
    void complete(const Files &files);

    // Answers whether it is time to tell the progress again: transfers report far too often for a log.
    bool received(qint64 bytes, qint64 total);
    void transferEnded();

    // The answer to the client's question; a running backup goes before everything else.
    StepResult question(bool doingBackup);
    static QString progressText(qint64 bytes, qint64 total);

private:
    // Empty when the files of the completed download can be used.
    QString unusableFiles() const;

    std::mutex m_lock;
    bool m_running = false;
    bool m_complete = false;
    Files m_files;
    qint64 m_bytes = 0; // 0 between transfers
    qint64 m_total = 0;
    std::chrono::steady_clock::time_point m_lastReport;
};
