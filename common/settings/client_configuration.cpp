/*
 * Finds the settings file of a client program, turns settings from the server's list into the
 * file's form and back, and looks up single values. The place that is found carries the scope for
 * which it holds. Independently, loadEncodings reads the host's characters and code pages and sets
 * them for the whole program.
 */
#include "client_configuration.h"

#include "common/text/encoding_info.h"
#include "common/text/path_parts.h"
#include "common/text/text_files.h"
#include "common/xml/kor_dom_document.h"
#include "common/xml/xml_attributes.h"

#include <QFile>

namespace {

// The folder name that stands for all environments or all users on disk; in a scope the same is
// written as All.
const QString Default = QStringLiteral("DEFAULT");
const QString All = QStringLiteral("**");

XmlNode moduleNamed(const XmlDocument &settings, const QString &name)
{
    return settings.root().childWith(QStringLiteral("Module"), QStringLiteral("Name"), name);
}

// The element's own name is not copied, so a Module can become a SecList and the other way round.
// The target is passed by value, yet the changes reach its document.
void copyContent(const XmlNode &from, XmlNode to)
{
    for (const QString &name : from.attributeNames())
        to.setAttribute(name, from.attribute(name));
    for (const XmlNode &child : from.children())
        to.appendCopy(child);
}

// The field keeps its value when the element is missing, is no number or is negative; 0 is taken.
void readNumber(const XmlNode &node, const char *name, int &field)
{
    bool isNumber = false;
    const int number = node.child(QString::fromLatin1(name)).text().toInt(&isNumber);
    if (isNumber && number >= 0)
        field = number;
}

void readCharacter(const XmlNode &node, const char *name, QChar &field)
{
    const QString text = node.child(QString::fromLatin1(name)).text();
    if (!text.isEmpty())
        field = text.at(0);
}

} // namespace

SettingsPlace findSettingsFile(const QString &folder, const QString &fileName, const SettingsScope &session)
{
    // Both come from the host and name folders here.
    const QString environment = UI_CleanPathPart(session.environment, true);
    const QString user = UI_CleanPathPart(session.user, true);
    // The folder must end with a separator, since none is put behind it. For PROD and U7 the order
    // is PROD/U7, DEFAULT/U7, PROD/DEFAULT, DEFAULT/DEFAULT: a user's file for all environments
    // goes before an environment's file for all users.
    const auto in = [&](const QString &first, const QString &second) -> QString {
        return folder + first + QLatin1Char('/') + second + QLatin1Char('/') + fileName;
    };
    const SettingsPlace places[] = {
        {in(environment, user), session},
        {in(Default, user), {All, session.user}},
        {in(environment, Default), {session.environment, All}},
        {in(Default, Default), {All, All}},
    };
    for (const SettingsPlace &place : places) {
        if (QFile::exists(place.path))
            return place;
    }
    return {folder + fileName, {All, All}};
}

XmlDocument settingsFromServer(const XmlNode &secList, const QString &moduleName)
{
    XmlDocument settings;
    XmlNode application = settings.setRoot(QStringLiteral("Application"));
    application.setAttribute(QStringLiteral("Name"), QStringLiteral("MIRVAL"));
    XmlNode module = application.appendElement(QStringLiteral("Module"));
    copyContent(secList, module);
    // After the copy, so that this name replaces one that the list may bring along.
    module.setAttribute(QStringLiteral("Name"), moduleName);
    return settings;
}

QString settingsForServer(const XmlDocument &settings, const QString &moduleName)
{
    XmlDocument list;
    XmlNode secList = list.setRoot(QStringLiteral("SecList"));
    copyContent(moduleNamed(settings, moduleName), secList);
    secList.removeAttribute(QStringLiteral("Name"));
    return list.toXml();
}

QString settingIn(const XmlDocument &settings, const QString &group, const QString &key, const QString &defaultValue)
{
    // The first module with the group decides: when the key is missing there, later modules are
    // not asked.
    for (const XmlNode &module : settings.root().elements(QStringLiteral("Module"))) {
        if (const XmlNode node = module.child(group))
            return GetNodeValueDef(node, key, defaultValue);
    }
    return defaultValue;
}

QString loadEncodings(const QString &wanted)
{
    const QString fileName = QStringLiteral("encodings.xml");
    tEncInfo info;
    QString language = wanted;
    tKorDomDocument document;
    if (QFile::exists(fileName) && document.LoadCustomXml(UI_LoadTextFromFile(fileName))) {
        if (language.isEmpty())
            language = GetAttributeString(document.root(), QStringLiteral("default"));
        const XmlNode node = document.root().childWith(QStringLiteral("encoding"), QStringLiteral("lang"), language);
        if (const QString name = node.child(QStringLiteral("xmlenc")).text(); !name.isEmpty())
            info.XmlEnc = name;
        readCharacter(node, "xmlquot", info.XmlQuot);
        readCharacter(node, "lira", info.Lira);
        readCharacter(node, "paragraph", info.Para);
        readCharacter(node, "dollar", info.Dollaro);
        readNumber(node, "charset", info.Charset);
        readNumber(node, "cpwin", info.CpWin);
        readNumber(node, "cpxml", info.CpXml);
    }
    // Also done without a file, so that values of an earlier language do not stay: whatever was
    // not read has the defaults of tEncInfo.
    setEncodingInfo(info);
    return language;
}
