#pragma once

#include "download_state.h"
#include "engine_state.h"
#include "request_values.h"

#include <functional>

class ProtectedFolders;

// Downloads for the updater, one at a time, and the question of how far they are.
class DownloadRequests
{
public:
    DownloadRequests(EngineState &state, const ProtectedFolders &protectedFolders);

    AnswerValues downloadAny(const RequestValues &request);
    // An update: its version file, the package and its checksum file.
    AnswerValues downloadUpdate(const RequestValues &request);
    AnswerValues answerState();

private:
    AnswerValues serve(const QString &description, const std::function<StepResult()> &transfers);
    StepResult fetchUpdate(const RequestValues &request);
    void discardOld(const QString &localFile) const;
    bool isProtected(const QString &path) const;
    // Answers the local path when both names are given and the file has arrived, else an empty text.
    QString fetchBeside(const RequestValues &request, QLatin1String remoteName, QLatin1String localFile, int kind);
    StepResult fetch(const QString &address, const QString &remoteName, const QString &localFile, int kind);
    void reportProgress(qint64 bytes, qint64 total);

    EngineState &m_state;
    const ProtectedFolders &m_protectedFolders;
    DownloadState m_download;
};
