#pragma once

#include "common/card/component_callbacks.h"
#include "toolkit/menu/menu_item.h"

// An entry that stands for an object of the host and a function on it. Grids, trees and sections derive theirs.
class TTrayMenuItem : public toolkit::MenuItem
{
public:
    explicit TTrayMenuItem(const QString &caption = QString(), const ObjectKey &object = {});
    Pointer copy() const override;

    ObjectKey object; // with the function that a click runs
    QString fFontStyle; // letters: "I" italic, "B" bold, "U" underlined
    QString fStyle; // name or digits of a display style
    EventTargets fToes; // run in place of the function

    // Leaves the entry without entries of its own until it opens: then the host is asked for them with its function.
    void FetchWhenOpened();

    // Runs the targets of the entry; false without any.
    bool ProcessEvent(const QString &CargoString, const QStringList &DragList);

protected:
    // What a click does without targets: the menu's card runs the function for the object that the menu is about.
    virtual void ExecuteFunction();
    // Adds what the host answered.
    virtual void AddFetchedEntries(const XmlNode &answer);

    TTrayPopUpMenu *menu(); // null while the entry stands in none

private:
    void fetchEntries();
};
