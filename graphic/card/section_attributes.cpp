/*
 * Answers questions about a section by name: GetSheetAttr compares the attribute with a list of
 * names, case by case, and returns the matching state of the page as text. Most answers are read
 * straight from the page. For SETUP, presentSetup has the component write its current setup into a
 * new document and strips what the parent setup already says.
 */
#include "common/card/component_roles.h"
#include "common/text/encoding_info.h"
#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "toolkit/core/liveness.h"

namespace {

QString yesNo(bool flag)
{
    return flag ? QStringLiteral("Yes") : QStringLiteral("No");
}

// The setup as the user has changed it, without what its parent says anyway.
QString presentSetup(tSchedaTabSheet &page)
{
    // The cast gives null for a missing component as well as for one without user setups; both get
    // the setup node as the page holds it.
    auto *component = dynamic_cast<UserSetupComponent *>(page.Componente());
    if (!component)
        return GetNodeXml(page.SetupNode, xmlDeclaration());
    XmlDocument document;
    XmlNode setup = document.setRoot(QStringLiteral("UiKorvo"))
                        .appendElement(QStringLiteral("SecList"))
                        .appendElement(QStringLiteral("Setup"));
    component->SaveUserSetup(setup, {});
    const XmlNode parent =
        page.GetSetupNode(GetAttributeString(setup, QStringLiteral("Parent")), page.FinalItemName(), false);
    for (const QString &name : setup.attributeNames()) {
        // Parent and Name stay even if the parent has the same values, since the removed
        // attributes can only be found again through Parent. With Parent="A", X="1", Y="5" and a
        // parent that has X="1", Y="3", what remains is Parent and Y.
        const bool own = name == QLatin1String("Parent") || name == QLatin1String("Name");
        if (!own && parent && parent.hasAttribute(name) && parent.attribute(name) == setup.attribute(name))
            setup.removeAttribute(name);
    }
    return setup.toXml();
}

} // namespace

QString TFrmScheda::GetSheetAttr(tSchedaTabSheet *page, const QString &attribute)
{
    // A section that is gone gives the same empty text as an unknown attribute, so the caller
    // cannot tell the two apart.
    if (!toolkit::isAlive(page))
        return {};
    if (attribute == QLatin1String("SETUPNAME"))
        return page->UserSetupName();
    if (attribute == QLatin1String("SHEETTYPE"))
        return UI_SheetTypeToStr(page->SheetType());
    if (attribute == QLatin1String("USERSETUPDEFAULTDISABLED"))
        return yesNo(page->fDataUserSetupDefaultDisabled);
    if (attribute == QLatin1String("SHEETHANDLE"))
        return QString::number(page->handle());
    if (attribute == QLatin1String("FNZ"))
        return page->Fnz();
    // Whatever is neither usOn nor usOff is reported as NONE.
    if (attribute == QLatin1String("ADMITUSERSETUP"))
        return page->AdmitUserSetup == usOn ? QStringLiteral("ON")
            : page->AdmitUserSetup == usOff ? QStringLiteral("OFF")
                                            : QStringLiteral("NONE");
    if (attribute == QLatin1String("SP"))
        return page->SPEnable;
    if (attribute == QLatin1String("PAGINAZIONE"))
        return yesNo(page->fPaginazione);
    if (attribute == QLatin1String("SETUP"))
        return presentSetup(*page);
    // The name serves both for the comparison and for the lookup in the setup node, so its
    // spelling has to be that of the XML attribute.
    if (attribute == QLatin1String("ReadOnly"))
        return GetAttributeString(page->SetupNode, attribute);
    return {};
}
