#pragma once

#include "file_surroundings.h"
#include "platform/file_operations.h"
#include "step_result.h"

// Copies or moves one file, or deletes it when there is no target.
class FileTask
{
public:
    struct Request
    {
        QString source;
        QString target = {};
        bool ignoreReadOnly = false;
        bool scheduleLocked = false; // leaves what is locked for the next start of the service
        bool replaceTarget = false;
        bool deleteSource = false;
    };

    FileTask(const Request &request, FileSurroundings &surroundings);

    StepResult CopyOrDeleteFile();

    // The text of a copy that waits for the next start of the service.
    static constexpr QLatin1String scheduled{"UNKNOW"};

private:
    StepResult deleteOnly();
    StepResult copy();
    QString targetRefusal() const;
    // A file that is moved to where it lies must not be deleted there.
    bool isOntoItself() const;
    StepResult copyFailed(const platform::FileOutcome &outcome);
    StepResult deleteCopied();

    const Request m_request;
    const QString m_source;
    const QString m_target;
    FileSurroundings &m_surroundings;
};

// Does what an earlier run of the service had to leave because files were locked.
void finishScheduledFiles(FileSurroundings &surroundings);
