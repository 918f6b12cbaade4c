#pragma once

#include "markup_repair.h"
#include "xml_document.h"

#include <functional>

// What differs between the loaders that repair.
struct RepairRules
{
    SpecialNames names = SpecialNames::Keep;
    // Told after a load that had to replace characters, with the description of the first error.
    std::function<void(const QString &firstError)> characterReplaced;
    QString caption; // of the last question, whether to look at a document that stays broken
    QString question;
    QString yesCaption;
};

// Loads a text as it is; when it is refused, repaired: first its tags, then up to five kinds of refused characters.
// Asks before it repairs a large text. Leaves the document as it is when the text is empty.
bool loadRepairing(XmlDocument &document, const QString &text, const RepairRules &rules);

// Where and why a text was refused, line by line; with its source line when asked for.
QString parseErrorText(const XmlError &error, bool withSource);
