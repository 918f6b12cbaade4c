/*
 * Runs KorTray's main form and the sample host in one process and saves a PNG of each sample card.
 * The host lives on its own thread, while the form runs in the main one, whose events are
 * processed inside waitUntil(). Once the session has started, the cards are opened one after the
 * other, each on a stack of its own, and grabbed when their requests are answered. A session or
 * card that takes longer than a minute ends the program with 1.
 */
#include "common/messages/message_service.h"
#include "common/text/italian_texts.h"
#include "graphic/card/graphic_session.h"
#include "graphic/shell/card_window.h"
#include "graphic/shell/main_form.h"
#include "graphic/shell/request_counters.h"
#include "samples/host/free_port.h"
#include "samples/host/host_on_thread.h"
#include "toolkit/application/program_application.h"
#include "toolkit/core/format_settings.h"

#include <QDir>
#include <QElapsedTimer>
#include <QPixmap>
#include <QTextStream>

// Opens the sample cards without a display and saves what they show.

namespace {

struct Card
{
    // The picture is a file name without its extension; the name is that of the card's document.
    const char *picture;
    const char *name;
    BusinessObject object;
};

const Card cards[] = {
    {"clienti", "CLIENTI", {}},
    {"cruscotto", "CRUSCOTTO", {}},
    {"giacenze", "GIACENZE", {}},
    {"cliente", "DEMO_02.CLI", {"CN", "CLI", "000001"}},
    {"ordine", "DEMO_02.ORD", {"DO", "ORD", "0000022"}},
    {"grandi", "GRANDI", {}},
};

// Without a user nobody would close a box: its text goes to the console.
class ConsoleMessages : public MessageService
{
public:
    void show(const QString &text) override { QTextStream(stderr) << text << Qt::endl; }
    Answer ask(const Question &question) override
    {
        show(question.text);
        // Questions are answered with No, so that the program goes on without a user.
        return No;
    }
    std::unique_ptr<Progress> progress(const QString &) override
    {
        struct Silent : Progress
        {
            void setPosition(int) override { }
        };
        return std::make_unique<Silent>();
    }
    void openDocument(const QString &path) override { show(path); }
};

// Processes events between the checks, because the form can take in the host's answers only while
// this thread's loop turns. Gives up with false after 60 seconds.
bool waitUntil(const std::function<bool()> &reached)
{
    constexpr int LongestWait = 60'000;
    QElapsedTimer elapsed;
    elapsed.start();
    while (!reached()) {
        if (elapsed.elapsed() > LongestWait)
            return false;
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 20);
    }
    return true;
}

} // namespace

int main(int argc, char **argv)
{
    // Qt chooses its platform when the application object is made, so this has to be set before.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    toolkit::ProgramApplication application(argc, argv);
    const QString folder = QDir(application.arguments().value(1, QStringLiteral("pictures"))).absolutePath();
    QDir().mkpath(folder);
    // Fixes Italian formats, so that the pictures do not depend on the machine's locale.
    toolkit::FormatSettings::setCurrent(toolkit::FormatSettings::fromLocale(QLocale(QLocale::Italian)));
    ItalianTexts texts;
    application.installTranslator(&texts);
    ConsoleMessages messages;
    MessageService::setCurrent(&messages);

    // With an empty first card the host opens none by itself; the loop below asks for them. The
    // tell function is called on the host's thread.
    HostOnThread host(
        {.ownPort = 0, .firstCard = {}, .tell = [](const QString &line) { QTextStream(stdout) << line << Qt::endl; }});
    CommandLine line;
    line.ownPort = freePort();
    line.hostPort = host.port();
    // The host was made before this port was known. It is set on the host's own thread, where the
    // peer reads it when it connects.
    host.run([&] { host.host().setGraphicPort(line.ownPort); });
    TMainForm form(line);
    bool ready = false;
    // Connected before start(), so that the signal cannot be missed.
    QObject::connect(&form, &TMainForm::sessionStarted, [&ready] { ready = true; });
    form.start();
    if (!waitUntil([&] { return ready; }))
        return 1;

    QStringList saved;
    for (int i = 0; i < int(std::size(cards)); ++i) {
        // Card 3 is opened from caller "3-0" and so gets the stack code "3-1", by which it is
        // looked up below.
        host.run([&] {
            host.host().openCard(
                QString::fromLatin1(cards[i].name), cards[i].object, QString::number(i) + QStringLiteral("-0"));
        });
        TFrmScheda *card = nullptr;
        const bool complete = waitUntil([&] {
            card = form.GetFormByStackCode(QString::number(i) + QStringLiteral("-1"));
            // A card that has not asked for anything yet must not pass for a finished one, hence
            // the test for more than 0 requests.
            return card && card->counters().requests() > 0 && card->counters().isComplete();
        });
        if (!complete)
            return 1;
        // The condition is met after 1.5 seconds; until then events go on being processed, so that
        // the card can still repaint.
        waitUntil([pause = QDeadlineTimer(1500)] { return pause.hasExpired(); }); // what fades in after the last answer
        saved << folder + QLatin1Char('/') + QString::fromLatin1(cards[i].picture) + QStringLiteral(".png");
        card->grab().save(saved.last());
    }
    QTextStream(stdout) << "\nPictures of the cards:\n" << saved.join(QLatin1Char('\n')) << Qt::endl;
    // The message object is local to main, so the service must let go of it before it is
    // destroyed.
    MessageService::setCurrent(nullptr);
    return 0;
}
