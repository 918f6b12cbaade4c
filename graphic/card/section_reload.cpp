#include "common/card/component_roles.h"
#include "common/text/encoding_info.h"
#include "common/xml/xml_attributes.h"
#include "component_constructor.h"
#include "graphic/shell/card_window.h"
#include "graphic_session.h"
#include "performance_marks.h"
#include "section_answer.h"
#include "section_guard.h"

#include <QScopeGuard>

using toolkit::isAlive;

namespace {

void refreshComponent(const QPointer<tSchedaTabSheet> &page)
{
    auto *component = dynamic_cast<ReloadableComponent *>(page->Componente());
    if (!component)
        return;
    page->setUpdatesEnabled(false); // one picture at the end, not one a step
    const auto painted = qScopeGuard([page] {
        if (page)
            page->setUpdatesEnabled(true);
    });
    component->ReloadProcedure(page->XmlCos, page->SetupNode);
    if (isAlive(page) && page->card()->GetLastFocusedSheet() == page)
        page->SetFocusRect(true);
}

} // namespace

// New data for the component that is there; it is never built anew.
void TFrmScheda::ReloadItem(
    tSchedaTabSheet *page, const QString &xml, const QString &itemName, const QString &requestId)
{
    if (!isAlive(page))
        return;
    if (page->fRequestId != requestId) {
        logForeignAnswer("tFrmScheda.ReloadItem", *this);
        return;
    }
    const QPointer<tSchedaTabSheet> section(page);
    guardedSection("tFrmScheda.ReloadItem", QStringLiteral("Generico"), gCodFinestra, section, [&] {
        markPerformance(section, itemName, "Rielaborazione", section->Fnz());
        SectionAnswer answer(*this, *section, itemName, SectionAnswer::Reload);
        if (answer.prepare(xml)) {
            refreshComponent(section);
            if (isAlive(section))
                section->WriteToDataCache(section->fAnsweredFnz, xml);
        }
        if (!isAlive(section))
            return;
        section->StartTimer();
        CostruisciItemVirtual(section, section->XmlCos);
        notePerformance(section, itemName, "Rielaborazione");
    });
    fFromTimerRefresh = false;
}

// The component once more from the data that are there, under another setup. The caller ends the old one.
void TFrmScheda::RiCostruisciItem(tSchedaTabSheet *page, const QString &xml, const QString &itemName, const QString &)
{
    const QPointer<tSchedaTabSheet> section(page);
    guardedSection("tFrmScheda.ricostruisciItem", QStringLiteral("Generico"), gCodFinestra, section, [&] {
        section->Xml = xml;
        section->SetXmlLoaded(true);
        if (!section->XmlCos.LoadCustomXml(xml, true))
            return;
        section->XmlUiPopup = GetNodeXml(section->XmlCos.root().child(QStringLiteral("UIPopup")), xmlDeclaration());
        buildComponent(section, itemName);
        if (!isAlive(section))
            return;
        if (GetLastFocusedSheet() == section)
            section->SetFocusRect(true);
        CostruisciItemVirtual(section, section->XmlCos);
    });
}

// What a dynamic section shows depends on the function that its data come from.
QWidget *TFrmScheda::CostruisciItemDynamically(tSchedaTabSheet *page, const tSchedaDomDocument &xml)
{
    if (!xml.root().child(QStringLiteral("Service")))
        return nullptr;
    static const std::pair<const char *, const char *> tags[] = {
        {"EXB", "MAT"},
        {"EXA", "CHA"},
        {"TRE", "TRE"},
        {"EXD", "SCH"},
        {"EDT", "HTM"},
        {"HTM", "HTM"},
        {"PDF", "PDF"},
        {"PRW", "PRW"},
        {"INP", "INP"},
        {"BTN", "BTN"},
        {"BOX", "BOX"},
        {"DEV", "DEV"},
        {"ACC", "ACC"},
        {"IMG", "IMG"},
        {"IML", "IML"},
        {"SPL", "SPL"},
    };
    const XmlNode asked = xml.root().selectFirst(QStringLiteral("//*[@Funzione]"));
    const QString code = ParseFunzione(GetAttributeString(asked, QStringLiteral("Funzione"))).Programma.toUpper();
    for (const auto &[component, tag] : tags) {
        if (code == QLatin1String(component))
            return m_constructor->build(QString::fromLatin1(tag), page, xml);
    }
    // Not ours to show: the host opens it.
    GraphicSession::current().host->SendToHost(
        QStringLiteral("|ACTIONXML|") + gCodFinestra + QLatin1Char('|') + GetNodeXml(xml.node(), xmlDeclaration()));
    return nullptr;
}
