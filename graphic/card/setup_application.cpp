#include "common/card/component_roles.h"
#include "common/card/sheet_types.h"
#include "common/log/guarded.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "setup_inheritance.h"
#include "toolkit/core/liveness.h"

using toolkit::isAlive;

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
        if (auto *component = dynamic_cast<ReloadableComponent *>(Componente())) {
            if (!XmlCos.LoadCustomXml(Xml, true))
                return;
            component->ClearKeepSetup();
            component->ReloadProcedure(XmlCos, SetupNode);
            return;
        }
        const QPointer<QWidget> before = Componente();
        SetComponente(nullptr);
        m_card->RiCostruisciItem(this, Xml, UI_SheetTypeToStr(SheetType()), fRequestId);
        if (before) {
            before->hide();
            toolkit::retire(before);
        }
    });
}
