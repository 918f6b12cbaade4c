/*
 * Checks that answers from the host reach the right section of the right card in whatever order
 * they come, and that opening and closing cards does not make the heap grow. Each round opens
 * cards, collects their requests from the test host, answers them shuffled, compares every label
 * with its page title and closes everything. The heap is measured after some rounds and again
 * after as many more, so each round has to end with all cards gone and their late deletions done.
 */
#include "card_test_host.h"
#include "common/hostlink/host_message.h"
#include "common/widgets/label.h"
#include "graphic/card/section_page.h"
#include "toolkit/core/liveness.h"

#include <QCoreApplication>
#include <algorithm>
#include <gtest/gtest.h>
#include <random>

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace {

// What the program itself holds. Address checks bring an allocator of their own that does not tell.
qint64 heapInUse()
{
#if defined(__GLIBC__) && !defined(__SANITIZE_ADDRESS__)
    // The allocator counts the few freed pieces of each size that it keeps at hand as used: have all of them there.
    std::vector<void *> pieces;
    // That is 64 sizes with seven pieces each, 448 in all. They are all taken before the first is
    // freed; freed one by one, the same piece would come back each time and fill nothing.
    for (size_t size = 24; size <= 1032; size += 16) {
        for (int i = 0; i < 7; ++i)
            pieces.push_back(malloc(size));
    }
    std::for_each(pieces.begin(), pieces.end(), free);
    return qint64(mallinfo2().uordblks);
#else
    // With 0 on both sides the final comparison holds by itself, and only the order of the answers
    // is tested.
    return 0;
#endif
}

QString cardOf(int sections)
{
    QString layout, body;
    for (int i = 0; i < sections; ++i) {
        // The name of the section is also its page's title and the last part of its function, so
        // an answer made from the request alone can be checked against the page. Twenty sections
        // get 5% of the height each.
        layout += QStringLiteral("<Sez Name=\"S%1\" Top=\"%2%\"/>").arg(i).arg(100 / sections);
        body += QStringLiteral(
            "<Sez Name=\"S%1\"><Sub Id=\"S%1\" Tit=\"S%1\"><LAB><Dati Funzione=\"F(EXB;TEST;S%1)\"/></LAB>"
            "</Sub></Sez>")
                    .arg(i);
    }
    return QStringLiteral(
        "<UiKorvo><Service CodiceFinestra=\"0-1\" Funzione=\"F(EXD;*SCO;)\"/><Layout Scheda=\"A;B;C\" "
        "Lib=\"D\">%1</Layout>%2</UiKorvo>")
        .arg(layout, body);
}

void settle()
{
    for (int i = 0; i < 3; ++i) {
        QCoreApplication::processEvents();
        // Outside a running event loop, processEvents leaves deleteLater requests waiting, so they
        // are sent explicitly. The repeats catch what those deletions post in turn.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

// A thousand answers, shuffled; half of the cards close before theirs are all there, and others open instead.
void answerInAnyOrder(CardTestHost &host, std::mt19937 &random)
{
    constexpr int Cards = 50, Sections = 20;
    const QString document = cardOf(Sections);
    for (int i = 0; i < Cards / 2; ++i)
        host.open(document);
    QStringList requests = std::exchange(host.sent, {});
    ASSERT_EQ(requests.size(), Cards / 2 * Sections);
    std::shuffle(requests.begin(), requests.end(), random);

    const auto answer = [&host](const QString &request) {
        const int handle = RequestId::fromText(hostField(request, 2)).handle;
        // The function starts with the eleven characters "F(EXB;TEST;", so cutting them and
        // stopping at the bracket leaves a name such as S17.
        const QString name = hostField(request, 3).mid(11).section(QLatin1Char(')'), 0, 0);
        // Requests of closed cards stay in the list; their handle finds no card and the answer is
        // dropped.
        if (TFrmScheda *card = host.GetFormByHandle(handle))
            card->XmlReceived(
                QStringLiteral("|%1|<UiKorvo><Oggetto Testo=\"%2\"/></UiKorvo>").arg(hostField(request, 2), name));
    };
    const qsizetype half = requests.size() / 2;
    for (qsizetype i = 0; i < half; ++i)
        answer(requests[i]);
    // Closes 12 of the 25 cards with 250 of 500 answers delivered. After 25 more have opened, 750
    // requests remain to be shuffled and 38 cards to be checked.
    for (int i = 0; i < Cards / 4; ++i)
        host.cards.erase(host.cards.begin());
    for (int i = 0; i < Cards / 2; ++i)
        host.open(document);
    requests = requests.mid(half) + std::exchange(host.sent, {});
    std::shuffle(requests.begin(), requests.end(), random);
    for (const QString &request : requests)
        answer(request);

    for (const TFrmScheda *card : host.Cards()) {
        ASSERT_EQ(card->sheets().size(), Sections);
        for (const tSchedaTabSheet *page : card->sheets()) {
            const auto *label = dynamic_cast<tSchedaLabel *>(page->Componente());
            ASSERT_TRUE(label) << page->Title;
            ASSERT_EQ(label->text(), page->Title);
        }
    }
    host.cards.clear();
    settle();
}

TEST(CardAnswers, FindTheirSectionsInAnyOrderAndLeaveNothingBehind)
{
    CardTestHost host;
    std::mt19937 random(7);
    for (int round = 0; round < 3; ++round) // Qt's registries of all widgets take some rounds to reach their size
        answerInAnyOrder(host, random);
    const qint64 first = heapInUse();
    for (int round = 0; round < 3; ++round)
        answerInAnyOrder(host, random);
    // Allows 5% of growth, so 40 MB may become 42 MB.
    EXPECT_LE(heapInUse(), first + first / 20);
}

} // namespace
