#pragma once

#include <QString>

// Who this program is, and for whom it works: written into every log line, asked by reports and the host link.

struct ProgramVersions
{
    QString version;
    QString buildDate;
};

// KorTray keeps a pair of its own, apart from all other programs.
ProgramVersions graphicVersions();
void setGraphicVersions(const ProgramVersions &versions);
ProgramVersions programVersions();
void setProgramVersions(const ProgramVersions &versions);

// Known once the host has sent its start-up data; empty before.
struct SessionIdentity
{
    QString id;
    QString user;
    QString environment;
};
SessionIdentity sessionIdentity();
void setSessionIdentity(const SessionIdentity &identity);

// The running file's name, always with ".exe": logs, locks and version rules know the programs by these names.
QString programFileName();
