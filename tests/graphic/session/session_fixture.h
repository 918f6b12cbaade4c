#pragma once

#include "common/hostlink/host_message.h"
#include "common/widgets/label.h"
#include "graphic/card/graphic_session.h"
#include "graphic/card/section_lookup.h"
#include "graphic/card/section_page.h"
#include "graphic/shell/card_window.h"
#include "graphic/shell/main_form.h"
#include "samples/host/free_port.h"
#include "samples/host/host_on_thread.h"
#include "tests/support/message_recorder.h"

#include <QTest>
#include <gtest/gtest.h>

template<typename Condition>
bool waitFor(Condition condition, int seconds = 20)
{
    return QTest::qWaitFor(condition, seconds * 1000);
}

// A card whose sections show how often they were asked for. More attributes of its service and window may be given.
inline QString labelCard(
    const QString &stackCode, const QString &sections, const QString &service = {}, const QString &window = {})
{
    QString layout, body;
    for (const QString &name : sections.split(QLatin1Char(' '))) {
        layout += QStringLiteral("<Sez Name=\"%1\" Top=\"20%\"/>").arg(name);
        body +=
            QStringLiteral("<Sez Name=\"%1\"><Sub Id=\"%1\" Tit=\"%1\"><LAB><Dati Funzione=\"F(EXB;TEST;%1)\"/></LAB>"
                           "</Sub></Sez>")
                .arg(name);
    }
    return QStringLiteral(
        "<?xml version=\"1.0\"?><UiKorvo><Service CodiceFinestra=\"%1\" Titolo1=\"T\" "
        "Funzione=\"F(EXD;*SCO;) 2(MB;SCP_SCH;%1)\" %4/><Setup><Program><EXD><LAY %5/></EXD></Program>"
        "</Setup><Layout Scheda=\"MB;SCP_SCH;%1\" Lib=\"D\">%2</Layout>%3</UiKorvo>")
        .arg(stackCode, layout, body, service, window);
}

// KorTray's own parts in this process, talking over real connections to the sample host.
class Session : public testing::Test
{
protected:
    Session()
    {
        GraphicSession::reset();
        setSilentMode(false);
        answerAsUsual();
        line.ownPort = freePort();
        line.hostPort = peer.port();
        peer.run([&] { peer.host().setGraphicPort(line.ownPort); });
    }
    ~Session() override
    {
        form.reset();
        GraphicSession::reset();
        setSilentMode(false);
    }

    // Until the host's start-up data are in force.
    void start()
    {
        form = std::make_unique<TMainForm>(line);
        QObject::connect(form.get(), &TMainForm::finished, form.get(), [this] { finished = true; });
        form->start();
        ASSERT_TRUE(waitFor([this] { return finished || peer.count("GETCONFIG2") == 1; }));
    }

    void answerAsUsual()
    {
        peer.run([this] { peer.host().intercept = [this](const QString &message) { return answer(message); }; });
    }

    bool answer(const QString &message)
    {
        if (!initDocument.isEmpty() && message.startsWith(QLatin1String("|INIT|"))) {
            peer.host().send(QStringLiteral("|INITRES|") + initDocument);
            return true;
        }
        if (!hostField(message, 3).startsWith(QLatin1String("F(EXB;TEST;")))
            return false;
        const QString name = hostField(message, 3).mid(11).section(QLatin1Char(')'), 0, 0);
        peer.host().send(
            QStringLiteral("|%1|<?xml version=\"1.0\"?><UiKorvo><Service/><Oggetto Testo=\"%2 %3\"/></UiKorvo>")
                .arg(hostField(message, 2), name)
                .arg(++asked[name]));
        return true;
    }

    TFrmScheda *card(const QString &stackCode) const { return form->GetFormByStackCode(stackCode); }
    bool isShown(const QString &stackCode) const { return card(stackCode) && card(stackCode)->isVisible(); }

    QString textOf(const QString &stackCode, const QString &section) const
    {
        tSchedaTabSheet *page = card(stackCode) ? GetTabSheetByTitle(card(stackCode), section) : nullptr;
        const auto *label = page ? dynamic_cast<tSchedaLabel *>(page->Componente()) : nullptr;
        return label ? label->text() : QString();
    }

    MessageRecorder messages;
    HostOnThread peer{{.ownPort = 0, .firstCard = {}, .tell = {}}};
    CommandLine line;
    QString initDocument; // in place of the sample host's
    std::unique_ptr<TMainForm> form;
    QHash<QString, int> asked; // on the host's thread
    bool finished = false;
};
