/*
 * Loads, reloads, clears or commits one section of a card. LoadTabSheet turns the requested mode
 * into one of four paths: empty the page, commit its input, give new data to the component that is
 * there, or tear down and build again. Before a rebuild mayLoad decides whether there is anything
 * to do, and loadItems then hands the stored XML items to the card. That step can end the page
 * itself, so it is watched through a QPointer.
 */
#include "common/card/component_roles.h"
#include "common/card/host_variables.h"
#include "common/functions/function_groups.h"
#include "common/log/guarded.h"
#include "common/text/fields.h"
#include "common/widgets/loading_panel.h"
#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_window.h"
#include "section_function.h"
#include "section_page.h"
#include "section_page_control.h"
#include "section_scrollbox.h"
#include "toolkit/core/liveness.h"

#include <QScopeGuard>

using toolkit::isAlive;

namespace {

QString withoutInputMarkers(QString text)
{
    for (qsizetype at = text.indexOf(QLatin1Char('#')); at >= 0; at = text.indexOf(QLatin1Char('#'))) {
        // The 3 covers the "#" and the two brackets around the value: "A#(12)B" loses five
        // characters and becomes "AB". A "#" without a value goes alone, so each pass shortens the
        // text and the loop ends.
        const QString rule = GetFunctionKeyValue(text.mid(at), QStringLiteral("#"));
        text.remove(at, rule.isEmpty() ? 1 : rule.size() + 3);
    }
    return text;
}

QString withoutEscapedVariables(QString text)
{
    for (;;) {
        const qsizetype begin = text.indexOf(QLatin1String("[_"));
        // The search starts behind both opening characters, so "[_]" does not count as closed.
        // "A[_X_]B" becomes "AB"; an opening mark that is never closed stays in the text.
        const qsizetype end = begin < 0 ? -1 : text.indexOf(QLatin1String("_]"), begin + 2);
        if (end < 0)
            return text;
        text.remove(begin, end + 2 - begin);
    }
}

// Components that can take new data as they are; the others are built again.
bool reloadsInPlace(const tSchedaTabSheet &page, bool fromRefresh, int mode)
{
    static const QStringList alwaysBuilt = {QStringLiteral("DYN"), QStringLiteral("SCH"), QStringLiteral("INP")};
    return !fromRefresh && mode == lmReload && isAlive(page.Componente())
        && dynamic_cast<ReloadableComponent *>(page.Componente()) && !alwaysBuilt.contains(page.fOrigItemName);
}

} // namespace

void tSchedaTabSheet::LoadTabSheet(int sourceHandle, int mode)
{
    LoadTabSheet(false, sourceHandle, mode);
}

void tSchedaTabSheet::LoadTabSheet(bool fromRefresh, int sourceHandle, int mode)
{
    if (!isAlive(this) || !isAlive(m_card))
        return;
    const QPointer<tSchedaTabSheet> self(this);
    state |= tsLoading;
    const auto loaded = qScopeGuard([self] {
        if (isAlive(self))
            self->state &= ~States(tsLoading);
    });
    guarded("tSchedaTabSheet.LoadTabSheet", QStringLiteral("Generico"), m_card->gCodFinestra, [&] {
        // Must be read before the next lines, which turn lmInternal and modes out of range into
        // lmReload.
        const bool internal = mode == lmInternal;
        if (internal || mode < lmLoad || mode > lmUpdate)
            mode = lmReload;
        if (mode == lmClear) {
            DestroyControls(!fromRefresh);
        } else if (mode == lmUpdate) {
            commitInput();
        } else if (reloadsInPlace(*this, fromRefresh, mode)) {
            // This path skips mayLoad: the component stays, no loading panel is raised here and
            // InputFnz is kept.
            if (PageControl())
                loadItems({.sourceHandle = sourceHandle, .refresh = true, .explicitly = true, .internal = internal});
        } else if (mayLoad(internal)) {
            // Emptied only after mayLoad has agreed, so a section that declines keeps what it
            // shows.
            DestroyControls(!fromRefresh);
            if (PageControl())
                loadItems({.sourceHandle = sourceHandle, .explicitly = true, .internal = internal});
        }
    });
}

void tSchedaTabSheet::loadItems(const CardItemOptions &options)
{
    const QPointer<tSchedaTabSheet> self(this);
    for (const XmlNode &item : XmlNodeSub.elements()) {
        m_card->ElaboraItem(this, item, options);
        // Processing an item can destroy this page; going on would hand a dead page to the card.
        if (!isAlive(self))
            return;
    }
}

// Whether the section has something to load now, and the overlay for the time until it is there.
bool tSchedaTabSheet::mayLoad(bool internal)
{
    tSchedaPageControl *control = PageControl();
    if (!control || !XmlNodeSub)
        return true;
    QString function =
        GetAttributeString(XmlNodeSub.selectFirst(QStringLiteral(".//Dati")), QStringLiteral("Funzione"));
    if (!function.isEmpty()) {
        const bool waitsForInput = IsSectionVisible() && asksForInput(function);
        // An internal reload leaves a loaded section alone while its function still waits for the
        // user's input.
        if (waitsForInput && fXmlLoaded && internal)
            return false;
        if (!waitsForInput && m_originalControl) {
            // The formula is solved before the test: a loaded section whose function comes out
            // empty keeps its content, while one not loaded yet goes on.
            function = m_card->SolveFormula(function, this, ttText);
            if (function.isEmpty() && fXmlLoaded)
                return false;
        }
        tSchedaScrollbox *box = FindParentScrollbox(control);
        if (box && !function.isEmpty()) // otherwise no answer would take it down
            box->fLoadingPanel->ShowPanel();
    }
    // What the user had typed no longer belongs to this function.
    if (!internal && withoutEscapedVariables(function) != withoutInputMarkers(InputFnz))
        InputFnz.clear();
    return true;
}

void tSchedaTabSheet::commitInput()
{
    // The cast gives null for a missing component as well as for one that has nothing to commit.
    if (auto *input = dynamic_cast<CommittingComponent *>(Componente()))
        input->Commit();
}

// Accepts a function that starts with a capital F, has no G value, and whose program is INT, blank
// or a server function component. "F(EXB;MISER_25;COS.COV) G(DLGR)" is refused for its G value
// alone.
bool tSchedaTabSheet::CheckSectionCompatibility(const QString &function) const
{
    if (!isAlive(m_card) || !function.startsWith(QLatin1Char('F')))
        return false;
    if (!GetFunctionKeyValue(function, QStringLiteral("G")).trimmed().isEmpty())
        return false;
    const QString component = ParseFunzione(function).Programma;
    return component == QLatin1String("INT") || component.trimmed().isEmpty()
        || UI_IsServerFunctionComponent(component);
}
