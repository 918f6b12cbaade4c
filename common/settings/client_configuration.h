#pragma once

#include "common/xml/xml_document.h"

#include <QString>

// Where a client program finds its settings. The server may keep a copy, as a list without a root of its own; a file of
// this computer that is more specific wins, and is then handed to the server.

// Of which environment and user settings are; "**" stands for all.
struct SettingsScope
{
    QString environment = QStringLiteral("**");
    QString user = QStringLiteral("**");
};

struct SettingsPlace
{
    QString path; // may not exist
    SettingsScope scope;
};

// The most specific place that has the file: for environment and user, for the user, for the environment, for all, at
// last the folder itself.
SettingsPlace findSettingsFile(const QString &folder, const QString &fileName, const SettingsScope &session);

// The server's copy of the settings in the form of the file, and the way back. Both keep all attributes and elements.
XmlDocument settingsFromServer(const XmlNode &secList, const QString &moduleName);
QString settingsForServer(const XmlDocument &settings, const QString &moduleName);

// A setting is an element or an attribute of its group; the default stands for a missing one.
QString settingIn(const XmlDocument &settings, const QString &group, const QString &key, const QString &defaultValue);

// Characters and code pages of the host for a language, from "encodings.xml" in the working folder. Without a language
// the file names one, which is answered.
QString loadEncodings(const QString &language);
