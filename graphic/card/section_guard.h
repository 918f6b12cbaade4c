#pragma once

#include "common/log/guarded.h"
#include "section_page.h"
#include "toolkit/core/liveness.h"

#include <QPointer>

// Sections can end while they are loaded or built: a card that is closed during a wait takes them along. What fails
// then is the work on something that is gone, and nobody's concern: it is noted, and the program goes on. An error of a
// section that is still there is raised again.
template<typename Body>
void guardedSection(const char *routine, const QString &step, const QString &windowCode,
    const QPointer<tSchedaTabSheet> &page, Body &&body)
{
    try {
        std::forward<Body>(body)();
    } catch (const toolkit::SilentAbort &) {
        throw;
    } catch (const std::exception &error) {
        const bool alive = toolkit::isAlive(page);
        LogError(QString::fromUtf8(routine),
            step
                + (alive ? QStringLiteral(" - Foglio:") + page->Title
                         : QStringLiteral(" - Gestita perchè foglio non valido")),
            windowCode, &error);
        if (alive)
            throw;
    }
}
