#pragma once

#include <QDateTime>
#include <QStringList>
#include <optional>

// "update.info", which comes with every update: its date and version, whether it is a whole release, and what to do
// with its files. Lines end in any way; a byte mark at the start is no part of the text.
struct UpdateDescription
{
    QStringList lines;

    QString version() const { return lines.value(0).trimmed(); }
    QDateTime date() const { return dateOf(version()); } // invalid when the first line tells none
    bool isRelease() const { return lines.value(1) == QLatin1String("RELEASE"); }
    bool isUpdate() const { return lines.value(1) == QLatin1String("UPDATE"); }
    QStringList instructions() const { return lines.mid(2); }

    // None when the file is missing or cannot be read.
    static std::optional<UpdateDescription> read(const QString &path);
    // Of a first line: "yyyymmdd hhnnss", a date in the system's short form, or "yyyymmdd".
    static QDateTime dateOf(const QString &line);
};

// Whether the description A tells of a newer update than B. A missing B is older than everything; A has to be there.
bool VersioneDiversa(const QString &pathA, const QString &pathB);
