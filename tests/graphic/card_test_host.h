/*
 * Stands in for the program that cards talk to: messages go into lists instead of to a network,
 * and tests read these lists and bring the answers. While it lives it is the host of the current
 * session, and it owns the cards it opens. Only one can be used at a time, since creating or
 * destroying one resets the session.
 */
#pragma once

#include "graphic/card/graphic_session.h"
#include "graphic/shell/card_window.h"

#include <QStringList>
#include <functional>
#include <memory>
#include <vector>

// A program around cards without a network: keeps what cards send, and brings them answers.
class CardTestHost : public CardHost
{
public:
    CardTestHost()
    {
        GraphicSession::reset();
        GraphicSession::current().host = this;
    }
    ~CardTestHost() override
    {
        // Goes first, so that cards are destroyed while the session and this host are still there.
        cards.clear();
        GraphicSession::reset();
    }

    void SendToHost(const QString &message) override { sent << message; }
    void SendSocketImmediate(const QString &message, bool) override { sent << message; }
    void SendToSelf(const QString &message) override { toSelf << message; }
    QString SyncCall(const HostRequest &request) override
    {
        calls << request.function;
        // Without onCall the result is an empty string, which cards treat as no answer.
        return onCall ? onCall(request) : QString();
    }
    void Dispatch() override
    {
        if (onDispatch)
            onDispatch();
    }
    QList<TFrmScheda *> Cards() const override
    {
        QList<TFrmScheda *> all;
        for (const auto &card : cards)
            all << card.get();
        return all;
    }

    TFrmScheda &open(const QString &document)
    {
        // The card is listed before it loads. It lives on the heap, so the returned reference
        // stays valid when more cards are opened, until this one is erased.
        cards.push_back(std::make_unique<TFrmScheda>());
        TFrmScheda &card = *cards.back();
        tSchedaDomDocument xml;
        xml.LoadCustomXml(document, true);
        card.CaricaXml(document, xml, kmCard);
        return card;
    }

    // Gives cards what they have sent themselves, as the program's own port would.
    void deliver()
    {
        // Also delivers what cards send themselves while handling a message.
        while (!toSelf.isEmpty()) {
            const QString message = toSelf.takeFirst();
            for (TFrmScheda *card : Cards()) {
                // The semicolon keeps card 1 from taking messages for card 12.
                if (message.contains(QStringLiteral("H=%1;").arg(card->handle())))
                    card->XmlReceived(message);
            }
        }
    }

    QStringList sent, toSelf, calls;
    std::function<QString(const HostRequest &)> onCall;
    std::function<void()> onDispatch;
    std::vector<std::unique_ptr<TFrmScheda>> cards;
};
