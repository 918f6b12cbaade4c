#include "tray_popup_menu.h"

#include "common/card/object_types.h"
#include "common/images/image_provider.h"
#include "common/log/guarded.h"
#include "common/menu/cart_entries.h"
#include "common/menu/tray_menu_look.h"
#include "common/xml/xml_attributes.h"
#include "toolkit/menu/menu_popup.h"

namespace {

const QString Entry = QStringLiteral("Oggetto");

// Codes of keys with a character of their own. Those of function keys would read as letters too.
bool isCharacterKey(int virtualKey)
{
    return (virtualKey >= '0' && virtualKey <= '9') || (virtualKey >= 'A' && virtualKey <= 'Z');
}

bool isEntry(const XmlNode &node)
{
    return (node.name() == Entry || node.name() == u"Base") && !node.attributeNames().isEmpty();
}

} // namespace

TTrayPopUpMenu::TTrayPopUpMenu(const CardCallbacks &card, const tDisplayAttributes *styles)
    : card(card)
    , m_styles(styles)
{
}

void TTrayPopUpMenu::CompilaTrayMenu(const ObjectKey &object, const QString &vXml)
{
    subject = object;
    clear();
    tSchedaDomDocument document;
    document.LoadCustomXml(vXml, true);
    TreeWalk(document.root(), *this);
}

void TTrayPopUpMenu::TreeWalk(const XmlNode &node, MenuItem &parent)
{
    for (const XmlNode &element : node.elements()) {
        try {
            if (isEntry(element)) {
                const auto item = makeEntry(element);
                parent.append(item);
                TreeWalk(element, *item);
                continue;
            }
            if (element.name() == u"Marcatore")
                addStandardEntries();
            TreeWalk(element, parent);
        } catch (const std::exception &error) { // the other entries are still of use
            LogError(QStringLiteral("TTrayMenuItem.TreeWalk"), QStringLiteral("Generico"), vCodFin, &error);
        }
    }
}

QString TTrayPopUpMenu::solved(const QString &formula) const
{
    return card.SolveFormula ? card.SolveFormula(formula, card.GetLastFocusedSheet(), ttText) : formula;
}

std::shared_ptr<TTrayMenuItem> TTrayPopUpMenu::makeEntry(const XmlNode &node)
{
    const auto attribute = [&node](const char *name) { return GetAttributeString(node, QString::fromLatin1(name)); };
    const auto item = std::make_shared<TTrayMenuItem>(solved(attribute("Testo")));
    item->object = {
        attribute("Tipo"), attribute("Parametro"), attribute("Codice"), item->caption, solved(attribute("Exec"))};
    if (item->object.code == u"*SEP") {
        item->caption = QString::fromLatin1(Separator);
        item->hint = item->object.function;
        item->onClick = nullptr;
        return item;
    }
    item->fFontStyle = attribute("FontStyle");
    item->fStyle = attribute("Style");
    item->image = QPixmap::fromImage(TUIGetImage::shared().iconFor(node, item->object));
    for (const XmlNode &target : node.child(QStringLiteral("Targets")).children())
        item->fToes = card.AddTargetEvent(target);
    const bool hasFunction = !item->object.function.trimmed().isEmpty();
    item->enabled = (hasFunction || node.firstChild()) && attribute("Leaf") != u"NoSelect";
    if (hasFunction && !node.child(Entry) && attribute("Leaf") == u"No")
        item->FetchWhenOpened();
    const QString shortCut = attribute("ShortCut");
    if (hasFunction && !shortCut.isEmpty())
        SetShortCut(item, shortCut);
    return item;
}

void TTrayPopUpMenu::addStandardEntries()
{
    const QString type = subject.type + subject.parameter;
    if (type == u"VOCOD_VER")
        return;
    if (!UI_IsNumericType(subject.type) && type + subject.code != u"J1POPSETUP")
        addCartEntries(*this);
    addSectionEntries();
}

void TTrayPopUpMenu::addSectionEntries()
{
    const SectionCallbacks section = card.CallbacksOf(card.GetLastFocusedSheet());
    const std::shared_ptr<TTrayPopUpMenu> addon = section.GetAddonPopup();
    if (!addon || addon->children().isEmpty())
        return;
    const QList<Pointer> entries = addon->children();
    for (const Pointer &entry : entries)
        append(entry);
    section.SetAddonPopup(nullptr);
    addSeparator();
}

void TTrayPopUpMenu::Popup(const QPoint &screenPoint)
{
    const TrayMenuLook look(m_styles);
    toolkit::MenuPopup::exec(shared_from_this(), screenPoint, &look);
}

QString TTrayPopUpMenu::shortCutKey(const QString &keys) const
{
    return QString(subject.type + u'-' + subject.parameter + u'_' + keys).toUpper();
}

void TTrayPopUpMenu::SetShortCut(const std::shared_ptr<TTrayMenuItem> &item, const QString &shortCut)
{
    guarded("TTrayPopUpMenu.SetShortCut", [&] {
        const QString keys = shortCut.toUpper();
        if (!keys.contains(u'+'))
            return;
        item->shortCut = keys;
        m_shortcuts.add(shortCutKey(keys), item);
    });
}

bool TTrayPopUpMenu::ExecuteShortCut(int virtualKey, Qt::KeyboardModifiers modifiers)
{
    return guarded("TTrayPopUpMenu.ExecuteShortCut", [&] {
        if (!isCharacterKey(virtualKey))
            return false;
        QString keys;
        if (modifiers & Qt::ControlModifier)
            keys += u"CTRL+";
        if (modifiers & Qt::AltModifier)
            keys += u"ALT+";
        const Pointer item = m_shortcuts.find(shortCutKey(keys + QChar(virtualKey)));
        if (item)
            item->click();
        return bool(item);
    });
}
