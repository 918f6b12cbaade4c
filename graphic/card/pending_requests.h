#pragma once

#include <QPointer>
#include <QString>
#include <functional>
#include <vector>

class tSchedaTabSheet;
class TFrmScheda;

// A question to the host that a section, or the card itself, waits for. Answers come in any order and are matched by
// the id alone.
struct tMessagePointer
{
    using Procedure = void (TFrmScheda::*)(
        tSchedaTabSheet *page, const QString &xml, const QString &itemName, const QString &requestId);

    QString fID;
    QPointer<tSchedaTabSheet> fSheet;
    bool fForSheet = false; // a request for a page dies with it; others have none
    Procedure fProce = nullptr; // what the answer goes to
    QPointer<tSchedaTabSheet> fSourceSheet = {}; // disabled until the answer has come
    QString fItemName = {}; // component tag to build
    QString fFunction = {}; // that the data were asked with
};

// The open requests of a card. Main thread.
class PendingRequests
{
public:
    void add(const tMessagePointer &request) { m_requests.push_back(request); }
    // The first request with this id whose page lives, taken out; false when there is none.
    bool take(const QString &id, tMessagePointer &request);
    // All whose id contains the text. Sections that waited for them can be used again.
    void forget(const QString &idPart);
    bool contains(const QString &idPart) const;
    bool isEmpty() const { return m_requests.empty(); }

private:
    std::vector<tMessagePointer> m_requests;
};
