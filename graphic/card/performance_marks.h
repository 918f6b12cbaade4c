#pragma once

#include <QString>

class tSchedaTabSheet;

// Times of sections for the performance log, as far as the settings want one: from a mark to its note.

void markPerformance(tSchedaTabSheet *page, const QString &itemName, const char *phase, const QString &function);

// Writes a line when the section's mark is one of these phases and still belongs to this item.
void notePerformance(tSchedaTabSheet *page, const QString &itemName, const char *phase, const char *otherPhase = "");
