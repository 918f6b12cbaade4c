#include "common/card/component_roles.h"
#include "common/card/sheet_types.h"
#include "common/log/guarded.h"
#include "graphic/shell/card_window.h"
#include "graphic/shell/request_counters.h"
#include "section_page.h"
#include "setup_inheritance.h"
#include "toolkit/core/liveness.h"
#include "toolkit/desktop/desktop_services.h"

using toolkit::isAlive;

namespace {

// The card counts one request and shows the busy cursor, whatever happens meanwhile.
class Busy
{
public:
    explicit Busy(TFrmScheda &card)
        : m_card(&card)
    {
        card.counters().sent();
        card.SetBusy(true);
    }
    ~Busy()
    {
        toolkit::setBusy(false);
        if (isAlive(m_card))
            m_card->counters().answered();
    }
    Busy(const Busy &) = delete;
    Busy &operator=(const Busy &) = delete;

private:
    const QPointer<TFrmScheda> m_card;
};

} // namespace

// Puts a setup in force and shows the same data under it.
void tSchedaTabSheet::ApplySetup(const XmlNode &setup, bool isUserSetup)
{
    if (!isAlive(m_card))
        return;
    const QPointer<tSchedaTabSheet> self(this);
    guarded("tSchedaTabSheet.ApplySetup", QStringLiteral("Generico"), m_card->gCodFinestra, [&] {
        NormalizeSetupNode(setup, *this);
        SetupNode = setup;
        if (isUserSetup) {
            fUserSetupNode = setup;
            fUserSetupActive = true;
        }
        const Busy busy(*m_card);
        askForChangedData();
        if (isAlive(self))
            showUnderSetup();
    });
}

// What the component holds is no longer what the host sent. An answer that does not come leaves the old data: better
// those than none, and the next setup asks again.
void tSchedaTabSheet::askForChangedData()
{
    auto *changing = dynamic_cast<ChangingDataComponent *>(Componente());
    if (!changing || !changing->IsDatasetChanged())
        return;
    const QPointer<tSchedaTabSheet> self(this);
    const QString answer = m_card->GetSynchronousXml({.function = Fnz()});
    if (!isAlive(self) || answer.isEmpty())
        return;
    Xml = answer;
    if (isAlive(Componente()))
        changing->ForgetDatasetChange();
}

void tSchedaTabSheet::showUnderSetup()
{
    if (auto *component = dynamic_cast<ReloadableComponent *>(Componente())) {
        if (!XmlCos.LoadCustomXml(Xml, true))
            return;
        component->ClearKeepSetup();
        component->ReloadProcedure(XmlCos, SetupNode);
        return;
    }
    const QPointer<QWidget> before = Componente();
    SetComponente(nullptr);
    if (before)
        before->hide(); // it may be the one that asked for this, and ends later
    m_card->RiCostruisciItem(this, Xml, UI_SheetTypeToStr(SheetType()), fRequestId);
    if (before)
        toolkit::retire(before);
}
