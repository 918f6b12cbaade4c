#pragma once

#include <QString>

// Where the programs keep what belongs to a user, each with a separator at its end.
struct UserFolders
{
    QString appearance; // of windows
    QString autoFill; // what was typed before, by field
    QString dataCache; // of sections

    bool operator==(const UserFolders &) const = default;
};

// Makes the folders, and the one for logs, among the user's application data. Programs call it when they start, and
// again when they know the session: each text that is given then names a further sub-folder, except for the logs.
void UI_InitUserFolders(const QString &system = {}, const QString &environment = {}, const QString &user = {});

const UserFolders &userFolders();
