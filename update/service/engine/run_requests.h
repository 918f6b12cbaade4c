#pragma once

#include "file_requests.h"

// Starts programs for clients, in the session of the user who sits at the computer.
class RunRequests
{
public:
    RunRequests(EngineState &state, FileRequests &files);

    AnswerValues runUpdater(const RequestValues &request);
    AnswerValues runUnzipHelper(const RequestValues &request); // after a backup, where the request asks for one
    AnswerValues runOther(const RequestValues &request);
    AnswerValues execute(const RequestValues &request);

private:
    AnswerValues run(const RequestValues &request, const QString &program);

    EngineState &m_state;
    FileRequests &m_files;
};
