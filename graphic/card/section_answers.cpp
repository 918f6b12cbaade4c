#include "common/hostlink/host_message.h"
#include "common/log/guarded.h"
#include "graphic/shell/card_window.h"
#include "graphic/shell/request_counters.h"
#include "performance_marks.h"
#include "section_page.h"
#include "section_scrollbox.h"
#include "toolkit/core/liveness.h"

#include <QScopeGuard>

using toolkit::isAlive;

// The answer to a request of this card. Answers come in any order; one that nobody waits for any more only counts.
void TFrmScheda::XmlReceived(const QString &message)
{
    tMessagePointer request;
    const bool expected = m_requests.take(hostField(message, 2), request);
    m_counters->answered();
    if (!expected)
        return;
    const auto usableAgain = qScopeGuard([source = request.fSourceSheet] {
        if (isAlive(source))
            source->EnableAllControls();
    });
    if (isAlive(request.fSheet))
        request.fSheet->fAnsweredFnz = request.fFunction;
    guarded("tFrmScheda.XmlReceived", QStringLiteral("Generico"), gCodFinestra, [&] {
        notePerformance(request.fSheet, request.fItemName, "Richiesta ad AS400", "Autoinvio XML");
        (this->*request.fProce)(request.fSheet, hostFieldsFrom(message, 3).trimmed(), request.fItemName, request.fID);
    });
}

// A new document for this card: it is emptied and read again.
void TFrmScheda::XmlRefresh(const QString &text)
{
    tSchedaDomDocument document;
    FormClear();
    if (document.LoadCustomXml(text, true))
        CaricaXml(text, document, fModuleType);
}

void TFrmScheda::FormClear()
{
    fVariables.clear();
    if (isAlive(MainPanel)) {
        MainPanel->hide();
        toolkit::retire(MainPanel);
    }
    MainPanel = nullptr;
    // What was asked for the old sections is not waited for any more.
    m_requests.forget(QString());
    m_counters->reset();
}

void TFrmScheda::RemoveFromMessageList(const QString &idPart)
{
    m_requests.forget(idPart);
}
