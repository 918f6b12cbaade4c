#pragma once

#include "common/card/component_callbacks.h"

class TFrmScheda;
class tSchedaTabSheet;

// Makes the components of a card and connects them with it and with their section.
class tSchedaComponentConstructor
{
public:
    explicit tSchedaComponentConstructor(TFrmScheda &card)
        : m_card(card)
    {
    }

    // Built from the document under the section's setup, or under another one. Without a component for the tag a label
    // says so.
    QWidget *build(const QString &tag, tSchedaTabSheet *page, const tSchedaDomDocument &xml, const XmlNode &setup = {});

private:
    ComponentCallbacks callbacksFor(tSchedaTabSheet *page);

    TFrmScheda &m_card;
};
