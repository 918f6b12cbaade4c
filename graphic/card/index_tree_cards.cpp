#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_window.h"

#include <initializer_list>
#include <utility>

// Cards of one section with many pages can be shown with an index: a tree on the left ("SA") lists the pages, and a
// hidden one ("SC") brings up the page that was chosen.

namespace {

using Attributes = std::initializer_list<std::pair<const char *, const char *>>;

XmlNode append(XmlNode parent, const char *name, const Attributes &attributes = {})
{
    XmlNode node = parent.appendElement(QString::fromLatin1(name));
    for (const auto &[attribute, value] : attributes)
        node.setAttribute(QString::fromLatin1(attribute), QString::fromLatin1(value));
    return node;
}

// Named once in the layout and once in the body; its data may name one more.
bool hasOneSection(const XmlNode &root)
{
    const qsizetype named = root.select(QStringLiteral("//Sez")).size();
    return named == 2 || named == 3;
}

// The page gives its title to the index and is found by its code.
void moveTitlesToIndex(const XmlNode &section, const XmlNode &index)
{
    for (XmlNode page : section.elements(QStringLiteral("Sub"))) {
        const QString title = GetAttributeString(page, QStringLiteral("Tit"));
        const QString id = GetAttributeString(page, QStringLiteral("Id"));
        const QString &code = id.isEmpty() ? title : id;
        XmlNode entry = append(index, "Oggetto", {{"Tipo", "SOTTOSEZIONE"}});
        entry.setAttribute(QStringLiteral("Testo"), title);
        entry.setAttribute(QStringLiteral("Codice"), code);
        page.setAttribute(QStringLiteral("Tit"), QStringLiteral("*NONE"));
        page.setAttribute(QStringLiteral("Id"), code);
    }
}

} // namespace

bool TFrmScheda::ReformXml(tSchedaDomDocument &document, const QString &text)
{
    if (!document.root() && !document.LoadCustomXml(text, true))
        return false;
    XmlNode root = document.root();
    XmlNode section = root.child(QStringLiteral("Sez"));
    XmlNode layout = root.child(QStringLiteral("Layout"));
    if (!TreeIndex || !section || !layout || !hasOneSection(root))
        return true;
    section.setAttribute(QStringLiteral("Name"), QStringLiteral("SB"));

    const XmlNode index = append(append(append(root, "Sez", {{"Name", "SA"}, {"Type", ""}}), "Sub",
                                     {{"Tit", "Sommario"}, {"Id", "IDXTRE"}, {"AutoHide", "Yes"}, {"Unique", "IDX"}}),
        "TRE");
    append(index, "Setup",
        {{"SelFirst", "Yes"}, {"ShowLines", "No"}, {"ShowRoot", "No"}, {"HotTrack", "Yes"}, {"Icone", "No"},
            {"NodeText", "Text"}, {"_Type", "TRE"}});
    append(append(index, "Targets"), "Target", {{"When", "Change"}, {"Where", "DMYTRE"}});
    moveTitlesToIndex(section, append(append(index, "Dati"), "Base"));

    const XmlNode jump = append(
        append(append(root, "Sez", {{"Name", "SC"}, {"Type", ""}}), "Sub", {{"Tit", "Jump"}, {"Id", "DMYTRE"}}), "TRE");
    append(jump, "Setup",
        {{"SelFirst", "Yes"}, {"DynExpand", "Yes"}, {"MaxDepth", "001"}, {"NodeText", "Text"}, {"_Type", "TRE"}});
    append(append(jump, "Targets"), "Target", {{"When", "Change"}, {"OnlyFocus", "Yes"}, {"Where", "[K1]"}});
    append(append(append(jump, "Dati"), "Base"), "Oggetto", {{"Testo", ""}});

    XmlNode left = layout.child(QStringLiteral("Sez"));
    if (!left)
        left = append(layout, "Sez");
    left.setAttribute(QStringLiteral("Name"), QStringLiteral("SA"));
    left.setAttribute(QStringLiteral("Left"), QStringLiteral("15%"));
    append(layout, "Sez", {{"Name", "SB"}});
    append(layout, "Sez", {{"Name", "SC"}, {"Right", "0%"}});
    return true;
}

bool TFrmScheda::AddXml(tSchedaDomDocument &document, const QString &text, XmlDocument &entries)
{
    if (!document.LoadCustomXml(text, true))
        return false;
    if (TreeIndex && hasOneSection(document.root()))
        moveTitlesToIndex(
            document.root().childWith(QStringLiteral("Sez"), QStringLiteral("Name"), QStringLiteral("SA")),
            entries.setRoot(QStringLiteral("Temporaneo")));
    return true;
}
