#pragma once

#include <QDateTime>
#include <QString>

// How long a card took to build one of its components. The lines go into a file that a grid can show: its first line
// describes the columns.
struct PerformanceLine
{
    QString cardId;
    QString componentId;
    QString componentTag; // "MAT", "CHA" …
    QString title; // of the section
    QString description; // which step
    QString function; // of the section
    QDateTime start; // the time from then to now is written
};

void UI_PerformanceLog(const PerformanceLine &line);
