#include "setup_inheritance.h"

#include "common/log/guarded.h"
#include "common/xml/xml_attributes.h"
#include "graphic_session.h"
#include "section_page.h"

namespace {

constexpr int LongestChain = 10;

XmlNode findSetup(const tSchedaTabSheet &page, const QString &name)
{
    const auto in = [&name](const tUiSetupDocument &setups) -> XmlNode {
        for (const XmlNode &node : setups.root().elements()) {
            if (GetAttributeString(node, QStringLiteral("Name")).trimmed() == name)
                return node;
        }
        return {};
    };
    const XmlNode own = GraphicSession::current().modes.newUserSetups ? XmlNode() : in(page.UserSetupNodes);
    return own ? own : in(page.SetupNodes);
}

} // namespace

void NormalizeSetupNode(XmlNode node, const tSchedaTabSheet &page, int depth)
{
    guarded("NormalizeSetupNode", [&] {
        const QString parentName = GetAttributeString(node, QStringLiteral("Parent")).trimmed();
        if (!node || parentName.isEmpty() || parentName == GetAttributeString(node, QStringLiteral("Name")).trimmed())
            return;
        const XmlNode parent = findSetup(page, parentName);
        if (!parent || depth > LongestChain)
            return;
        NormalizeSetupNode(parent, page, depth + 1);
        static const QStringList notInherited = {
            QStringLiteral("Name"), QStringLiteral("_Global"), QStringLiteral("_Data")};
        for (const QString &name : parent.attributeNames()) {
            if (!notInherited.contains(name) && !node.hasAttribute(name))
                node.setAttribute(name, parent.attribute(name));
        }
    });
}
