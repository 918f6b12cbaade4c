#pragma once

#include "xml_document.h"

// The document class of all programs: loads almost well-formed texts too (see repairing_load.h).
class tKorDomDocument : public XmlDocument
{
public:
    // Tells the user when characters had to be replaced, even in silent mode.
    bool LoadCustomXml(const QString &StringaXml);

    // Of the last load, empty fields when it went well.
    QString GetParseErrorText(bool WithSource) const;
};
