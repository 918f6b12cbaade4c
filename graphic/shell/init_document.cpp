#include "init_document.h"

#include "common/text/encoding_info.h"
#include "common/text/text_files.h"
#include "common/xml/xml_attributes.h"
#include "platform/standard_folders.h"

namespace {

QString value(const XmlNode &node, const char *name)
{
    return GetAttributeString(node, QString::fromLatin1(name));
}

void readTexts(const XmlNode &language, TNamedStringList &texts)
{
    for (const XmlNode &entry : language.elements()) {
        if (!value(entry, "Cod").isEmpty() && !value(entry, "Value").isEmpty())
            texts.add(value(entry, "Cod"), value(entry, "Value"));
    }
}

} // namespace

InitDocument InitDocument::read(const XmlNode &root)
{
    InitDocument result;
    const auto text = [&root](const char *path) { return root.selectFirst(QString::fromLatin1(path)).text(); };
    TInitDatas &datas = result.datas;
    datas.SesID = text("Connection/SessionID");
    datas.Sys = text("Connection/System");
    datas.Env = text("Connection/Environment");
    datas.User = text("Connection/User");
    datas.SystemImg = text("Profile/System_Img");
    datas.EnvironmentImg = text("Profile/Environment_Img");
    datas.UserImg = text("Profile/User_Img");
    datas.MenuXml = GetNodeXml(root.child(QStringLiteral("Menu")), xmlDeclaration());
    if (const XmlNode menu = root.child(QStringLiteral("MenuTab")))
        datas.MenuTab.LoadCustomXml(menu.toXml(), true);
    if (const XmlNode buttons = root.child(QStringLiteral("Buttons")))
        datas.StandardButtons.LoadCustomXml(buttons.toXml(), true);
    for (const XmlNode &entry : root.child(QStringLiteral("Authorizations")).elements()) {
        if (!value(entry, "Class").isEmpty())
            datas.Auth.push_back({value(entry, "Class"), value(entry, "AUA"), value(entry, "Value")});
    }
    if (const TAuthElement *level = datas.Auth.GetItemByName(QStringLiteral("USRLVL")))
        datas.UsrLvl = level->Flags;
    const XmlNode language = root.child(QStringLiteral("Language"));
    result.hasTexts = bool(language);
    readTexts(language, result.texts);
    for (const XmlNode &entry : root.child(QStringLiteral("Variables")).elements(QStringLiteral("Variable"))) {
        if (!value(entry, "Cod").isEmpty())
            result.variables.set(value(entry, "Cod"), value(entry, "Value"));
    }
    return result;
}

void readLanguageFile(TNamedStringList &texts)
{
    const QString path = platform::StandardFolders::program() + QStringLiteral("/langstrings.xml");
    tSchedaDomDocument document;
    if (document.LoadCustomXml(UI_LoadTextFromFile(path), false))
        readTexts(document.root(), texts);
}
