#pragma once

#include "common/card/scheda_dom_document.h"

#include <QPointer>
#include <QString>

class TFrmScheda;
class tSchedaTabSheet;

// Makes a received text ready for its section: several documents become one, and what the data say of the section
// itself (titles, setups, separators, filter, variables) goes to its page. Building and reloading a component share
// this.
class SectionAnswer
{
public:
    enum Use { Build, Reload };

    SectionAnswer(TFrmScheda &card, tSchedaTabSheet &page, const QString &tag, Use use)
        : m_card(card)
        , m_page(&page)
        , m_tag(tag)
        , m_use(use)
    {
    }

    // False when the text is no document, or the page went during a question to the host.
    bool prepare(const QString &text);

private:
    void readService();
    void readTitle();
    void takeSetups();
    void chooseSetup();
    void readFilter();
    QString setupCode() const;

    TFrmScheda &m_card;
    const QPointer<tSchedaTabSheet> m_page;
    const QString m_tag;
    const Use m_use;
    XmlNode m_root;
};

// An answer to a question that the section no longer waits for.
void logForeignAnswer(const char *routine, const TFrmScheda &card);

// "<multiplo nr="3">" holds complete documents one after the other: the result is one with the children of all.
QString mergedDocuments(const QString &text);

// The component code of the first function in a text: "EXB" of Funzione="F(EXB;X;Y)".
QString GetFunParam(const QString &text);
