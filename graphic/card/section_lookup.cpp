/*
 * Finds sections by walking the widget tree: upwards to the hosting sub-card, downwards by title
 * or request id. The outward search joins both, trying one host after another and then the card.
 */
#include "section_lookup.h"

#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "toolkit/core/liveness.h"

tSchedaTabSheet *GetParentSchedaSheet(QWidget *widget)
{
    for (; toolkit::isAlive(widget); widget = widget->parentWidget()) {
        auto *page = qobject_cast<tSchedaTabSheet *>(widget);
        if (page && page->SheetType() == SchScheda)
            return page;
    }
    return nullptr;
}

tSchedaTabSheet *GetParentSchedaScrollBox(QWidget *widget)
{
    return toolkit::isAlive(widget) ? GetParentSchedaSheet(widget->parentWidget()) : nullptr;
}

tSchedaTabSheet *GetTabSheetByTitle(QWidget *container, const QString &title)
{
    if (!toolkit::isAlive(container) || title.isEmpty())
        return nullptr;
    // Depth first: a page is tested before what it contains, and plain widgets in between are
    // searched too. The container itself is not tested.
    for (QObject *child : container->children()) {
        auto *widget = qobject_cast<QWidget *>(child);
        if (!toolkit::isAlive(widget))
            continue;
        auto *page = qobject_cast<tSchedaTabSheet *>(widget);
        // The title may also be a whole request id, which contains the mark of the page that
        // asked.
        if (page
            && (page->Title.compare(title, Qt::CaseInsensitive) == 0
                || title.contains(page->RequestMark(), Qt::CaseInsensitive)))
            return page;
        if (tSchedaTabSheet *found = GetTabSheetByTitle(widget, title))
            return found;
    }
    return nullptr;
}

tSchedaTabSheet *GetAbsoluteTabSheetByTitle(tSchedaTabSheet *section, const QString &title)
{
    if (!toolkit::isAlive(section) || title.isEmpty())
        return nullptr;
    // The first host may be the section itself. The step starts at the parent, otherwise the same
    // host would come back for ever.
    for (tSchedaTabSheet *host = GetParentSchedaSheet(section); host; host = GetParentSchedaScrollBox(host)) {
        if (tSchedaTabSheet *found = GetTabSheetByTitle(host, title))
            return found;
    }
    return GetTabSheetByTitle(section->card(), title);
}
