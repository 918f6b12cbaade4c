#pragma once

#include <QString>

// Pictures that other machines hold. All of these wait for the host or a server.

// Only "HTTP://" in any case begins an address; every other name is a file.
bool isPictureAddress(const QString &name);

// Has the host place the picture of an object where this machine can read it. Answers its path or address, empty when
// there is none.
QString serverImage(const QString &type, const QString &parameter, const QString &code);

// The folder of that answer, with the separator at its end.
QString GetServerImageFolder(const QString &type, const QString &parameter, const QString &code);

// Has the host copy an address to a file of this machine, whose name takes its place. False without a host.
bool ImageUrlToFile(QString &name);

// Downloads an address to such a file. Raises toolkit::Error when that fails.
void DownloadUrlImage(QString &name, const QString &extension);
