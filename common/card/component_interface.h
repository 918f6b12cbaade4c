#pragma once

#include "component_callbacks.h"

class tDisplayAttributes;

// Where a component stands.
struct ComponentPlace
{
    QWidget *section = nullptr; // Foglio
    QWidget *card = nullptr;
    QString windowCode = QStringLiteral("0-0"); // CodiceFinestra: the card's stack code
    const tDisplayAttributes *styles = nullptr; // of the card, which outlives its components
};

// What every component of a card is: it builds itself from the document and the setup of its section, and again when
// new ones arrive.
class iSchedaComponent
{
public:
    virtual ~iSchedaComponent() = default;
    virtual void ElaboraXml(const ComponentPlace &place, const tSchedaDomDocument &Xml, const XmlNode &SetupNode) = 0;

    ComponentCallbacks Callbacks; // to be set before
};
