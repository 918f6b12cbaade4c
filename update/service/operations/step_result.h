#pragma once

#include <QString>

// How a step of the service ended, and the text that its client gets.
struct StepResult
{
    bool done = false;
    QString text;
};
