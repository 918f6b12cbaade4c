#include "component_constructor.h"

#include "common/card/component_interface.h"
#include "common/card/component_roles.h"
#include "common/text/translated_texts.h"
#include "common/widgets/label.h"
#include "component_table.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "toolkit/core/liveness.h"
#include "toolkit/layout/align_layout.h"

using toolkit::AlignLayout;

namespace {

// With a setup of its own: as large as the section, the text would cry.
tSchedaDomDocument unknownTagDocument()
{
    tSchedaDomDocument document;
    XmlNode root = document.setRoot(QStringLiteral("UiKorvo"));
    root.appendElement(QStringLiteral("Oggetto"))
        .setAttribute(QStringLiteral("Testo"),
            translatedTexts().GetStringByNameDef(QStringLiteral("DLP.0037"), QStringLiteral("Tag non valido")));
    XmlNode setup = root.appendElement(QStringLiteral("Setup"));
    setup.setAttribute(QStringLiteral("FontSize"), QStringLiteral("12"));
    setup.setAttribute(QStringLiteral("FontColor"), QStringLiteral("R128G128B128"));
    return document;
}

} // namespace

QWidget *tSchedaComponentConstructor::build(
    const QString &tag, tSchedaTabSheet *page, const tSchedaDomDocument &xml, const XmlNode &setup)
{
    const ComponentKind *kind = findComponentKind(tag);
    if (!kind) {
        const tSchedaDomDocument document = unknownTagDocument();
        QWidget *label = build(QStringLiteral("LAB"), page, document, document.root().child(QStringLiteral("Setup")));
        if (auto *unknown = qobject_cast<tSchedaLabel *>(label))
            unknown->KeepSetup = true;
        return label;
    }

    page->SetSheetType(kind->type);
    QWidget *widget = kind->make(page);
    AlignLayout::of(page).dock(widget, AlignLayout::Client);
    auto &component = dynamic_cast<iSchedaComponent &>(*widget);
    component.Callbacks = callbacksFor(page);
    widget->setAcceptDrops(page->IsEventEnabled(sevOnDrop));

    const QPointer<QWidget> alive(widget);
    component.ElaboraXml(
        {.section = page, .card = &m_card, .windowCode = m_card.gCodFinestra, .styles = &m_card.fDisplayAttributes},
        xml, setup ? setup : page->SetupNode);
    return alive;
}

ComponentCallbacks tSchedaComponentConstructor::callbacksFor(tSchedaTabSheet *page)
{
    ComponentCallbacks callbacks;
    callbacks.card = m_card.callbacks();
    callbacks.section = page->callbacks();
    return callbacks;
}
