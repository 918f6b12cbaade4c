#pragma once

#include <QString>

class QWidget;
class tSchedaTabSheet;

// How sections of a card find each other. A section that shows a card of its own (a sub-card) is the host of the
// sections inside it.

// The nearest host at or above the widget.
tSchedaTabSheet *GetParentSchedaSheet(QWidget *widget);
// The nearest host strictly above it.
tSchedaTabSheet *GetParentSchedaScrollBox(QWidget *widget);

// The first section below the container, in reading order, with this title or request id; in any case of letters.
tSchedaTabSheet *GetTabSheetByTitle(QWidget *container, const QString &title);
// The same from a section outwards: within its host, then within the next one, at last in the whole card.
tSchedaTabSheet *GetAbsoluteTabSheetByTitle(tSchedaTabSheet *section, const QString &title);
