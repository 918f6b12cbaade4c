#include "tray_menu_item.h"

#include "common/log/guarded.h"
#include "common/menu/server_programs.h"
#include "common/menu/tray_popup_menu.h"
#include "toolkit/desktop/desktop_services.h"

namespace {

constexpr int SecondsForEntries = 60;

bool isSetupCommand(const ObjectKey &object)
{
    return object.type == u"J1" && object.parameter == u"MNU" && (object.code == u"GES" || object.code == u"SETUP");
}

} // namespace

TTrayMenuItem::TTrayMenuItem(const QString &caption, const ObjectKey &object)
    : MenuItem(caption)
    , object(object)
{
    onClick = [](MenuItem &item) {
        auto &entry = static_cast<TTrayMenuItem &>(item);
        if (entry.fToes)
            entry.ProcessEvent(QString(), {});
        else
            entry.ExecuteFunction();
    };
}

toolkit::MenuItem::Pointer TTrayMenuItem::copy() const
{
    return std::make_shared<TTrayMenuItem>(*this);
}

TTrayPopUpMenu *TTrayMenuItem::menu()
{
    return dynamic_cast<TTrayPopUpMenu *>(&root());
}

bool TTrayMenuItem::ProcessEvent(const QString &CargoString, const QStringList &DragList)
{
    return guarded("TTrayMenuItem.ProcessEvent", [&] {
        const TTrayPopUpMenu *owner = menu();
        const QStringList variables{u"T1=" + object.type, u"P1=" + object.parameter, u"K1=" + object.code};
        return fToes && owner
            && owner->card.ExecuteEventIndipendent(fToes, sevOnClick, variables, CargoString, DragList);
    });
}

void TTrayMenuItem::ExecuteFunction()
{
    TTrayPopUpMenu *owner = menu();
    if (!owner)
        return;
    if (isSetupCommand(object)) {
        owner->OnApplySetupClick(*this);
        return;
    }
    owner->card.ExecuteFunction(serverProgramCall(object) + object.function, QString(),
        owner->card.GetLastFocusedSheet(), owner->subject, EventTargets());
}

void TTrayMenuItem::FetchWhenOpened()
{
    clear();
    add(QStringLiteral("?"))->enabled = false;
    onOpen = [](MenuItem &item) { static_cast<TTrayMenuItem &>(item).fetchEntries(); };
}

void TTrayMenuItem::fetchEntries()
{
    onOpen = nullptr; // asked once
    TTrayPopUpMenu *owner = menu();
    if (!owner)
        return;
    const ObjectKey asked = object.isBlank() ? owner->subject : object;
    const QString answer =
        owner->card.GetSynchronousXml({.function = object.function, .objects = {asked}, .seconds = SecondsForEntries});
    toolkit::setBusy(false);
    tSchedaDomDocument document;
    if (!document.LoadCustomXml(answer, true))
        return;
    clear();
    AddFetchedEntries(document.root());
}

void TTrayMenuItem::AddFetchedEntries(const XmlNode &answer)
{
    if (TTrayPopUpMenu *owner = menu())
        owner->TreeWalk(answer.child(QStringLiteral("Oggetto")), *this);
}
