/*
 * Keeps the open requests of a card in the order they were added. Both take and forget remove what
 * they find, so a request is handed out once at most.
 */
#include "pending_requests.h"

#include "section_page.h"
#include "toolkit/core/liveness.h"

#include <algorithm>

bool PendingRequests::take(const QString &id, tMessagePointer &request)
{
    const auto found = std::find_if(m_requests.begin(), m_requests.end(), [&](const tMessagePointer &candidate) {
        // A page request whose page is gone is passed over and stays in the list until it is
        // forgotten.
        return candidate.fID == id && (!candidate.fForSheet || toolkit::isAlive(candidate.fSheet));
    });
    if (found == m_requests.end())
        return false;
    request = *found;
    m_requests.erase(found);
    return true;
}

bool PendingRequests::contains(const QString &idPart) const
{
    return std::any_of(m_requests.begin(), m_requests.end(),
        [&](const tMessagePointer &request) { return request.fID.contains(idPart); });
}

void PendingRequests::forget(const QString &idPart)
{
    QList<QPointer<tSchedaTabSheet>> waiting;
    std::erase_if(m_requests, [&](const tMessagePointer &request) {
        // An empty text is contained in every id, which is how FormClear drops all requests.
        const bool forgotten = request.fID.contains(idPart);
        if (forgotten && request.fSourceSheet)
            waiting << request.fSourceSheet;
        return forgotten;
    });
    // Sections are enabled after the removal, so whatever this sets off finds the list already up
    // to date.
    for (const QPointer<tSchedaTabSheet> &section : waiting) {
        if (toolkit::isAlive(section))
            section->EnableAllControls();
    }
}
