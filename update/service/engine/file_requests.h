#pragma once

#include "engine_state.h"
#include "request_values.h"
#include "update/service/operations/file_surroundings.h"

// Copies, deletions and backups.
class FileRequests
{
public:
    FileRequests(EngineState &state, FileSurroundings &surroundings);

    AnswerValues copyFile(const RequestValues &request);
    AnswerValues copyFolder(const RequestValues &request);
    AnswerValues backUp(const RequestValues &request);

    // Also made before the unzip helper is started.
    StepResult backUpFolder(const RequestValues &request);

private:
    EngineState &m_state;
    FileSurroundings &m_surroundings;
};
