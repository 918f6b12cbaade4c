#pragma once

#include "menu_shortcuts.h"
#include "tray_menu_item.h"

class tDisplayAttributes;

// The menu of an object on a card. The host describes it as XML; the standard entries (run it, put it into the cart)
// and those that the focused section adds come at the place that the document marks. Every action leaves through the
// callbacks of the card.
class TTrayPopUpMenu : public toolkit::MenuItem
{
public:
    explicit TTrayPopUpMenu(const CardCallbacks &card = {}, const tDisplayAttributes *styles = nullptr);

    // Replaces the entries by those of a popup document about the object, whose function is its default one.
    void CompilaTrayMenu(const ObjectKey &object, const QString &vXml);
    // Adds the entries below a node of such a document.
    void TreeWalk(const XmlNode &node, MenuItem &parent);

    // Shows the menu and returns after it closed.
    void Popup(const QPoint &screenPoint);

    // "CTRL+X" or "ALT+X". The keys hold while the menu is about an object of the present type and parameter.
    void SetShortCut(const std::shared_ptr<TTrayMenuItem> &item, const QString &shortCut);
    bool ExecuteShortCut(int virtualKey, Qt::KeyboardModifiers modifiers);

    CardCallbacks card;
    toolkit::Callback<void(TTrayMenuItem &item)> OnApplySetupClick; // commands for the setup of the focused section
    QString vCodFin = QStringLiteral("0-0"); // the card's window code
    int vHandle = 0; // of the card window
    bool showsCart = true;

    ObjectKey subject; // what the menu is about

private:
    std::shared_ptr<TTrayMenuItem> makeEntry(const XmlNode &node);
    void addStandardEntries();
    void addSectionEntries();
    QString solved(const QString &formula) const;
    QString shortCutKey(const QString &keys) const;

    const tDisplayAttributes *m_styles;
    MenuShortcuts m_shortcuts;
};
