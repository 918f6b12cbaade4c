#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_window.h"
#include "graphic_session.h"

// The host's standard setups join those of a section: for the component tags that the section has setups for, as far as
// it has none of that name itself.
void TFrmScheda::AddGlobalSetupNodes(tUiSetupDocument &setups)
{
    const XmlNode root = setups.root();
    const XmlNode globalRoot = GraphicSession::current().globalSetup.root();
    if (!root || !globalRoot)
        return;
    const auto value = [](const XmlNode &node, const char *name) {
        return GetAttributeString(node, QString::fromLatin1(name));
    };
    const auto isKnown = [&](const QString &name) {
        for (const XmlNode &node : root.elements(QStringLiteral("Setup"))) {
            if (value(node, "Name") == name)
                return true;
        }
        return false;
    };
    const QList<XmlNode> globals = globalRoot.select(QStringLiteral("Sez/Sub/*/Setup"));
    for (const XmlNode &own : root.elements()) {
        for (const XmlNode &global : globals) {
            if (value(global, "_Type") != value(own, "_Type") || isKnown(value(global, "Name")))
                continue;
            setups.SDNodesAdd(global);
            SetAttributeString(
                setups.SDNodesItem(setups.SDNodesLength() - 1), QStringLiteral("_Global"), QStringLiteral("Yes"));
        }
    }
}
