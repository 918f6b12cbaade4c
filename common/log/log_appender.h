#pragma once

#include <QString>
#include <QStringList>
#include <functional>

// Where a line goes, and how the file is shared, moved and rolled on the way.
struct LogTarget
{
    QString path;
    QString pathWithoutSession; // moved to the path at the first line of a session
    QStringList lockNames; // taken in this order; all writers of one file share at least one
    QString rolledEnding; // a file over 10 MiB becomes path + ending, and a new one starts
    QString header;
};

// The text is composed under the lock, so that the times in the file ascend. Never raises: gives the line up when a
// lock cannot be had within ten seconds or the file cannot be written.
void appendLogLine(const LogTarget &target, const std::function<QString()> &text);
