/*
 * Runs the application object, its numbered window messages, the record of held keys and the
 * waiting loop against real Qt events. The tests share one application and some process-wide
 * state, such as the exception handler and the overwrite mode, so a test that changes these puts
 * them back before it ends.
 */
#include "toolkit/application/held_keys.h"
#include "toolkit/application/program_application.h"
#include "toolkit/application/pump_until.h"
#include "toolkit/core/call_handler.h"
#include "toolkit/core/error.h"
#include "toolkit/core/liveness.h"
#include "toolkit/messages/window_messages.h"

#include <QLineEdit>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>
#include <thread>

using namespace toolkit;

namespace {

ProgramApplication &application()
{
    // The cast is unchecked, so the test program has to create a ProgramApplication before any
    // test runs.
    return *static_cast<ProgramApplication *>(qApp);
}

class Listener : public QObject
{
public:
    QStringList texts;

protected:
    void customEvent(QEvent *event) override
    {
        if (WindowMessage *message = windowMessageIn(event)) {
            texts << message->text;
            // The sum travels back to the sender: 40 and 2 sent below come back as 42.
            message->answer = message->first + message->second;
        }
    }
};

TEST(WindowMessages, ReachTheirObjectAndNoLaterOne)
{
    auto *listener = new Listener;
    const int handle = WindowMessages::handleOf(listener);
    EXPECT_GT(handle, 1000);
    EXPECT_EQ(WindowMessages::handleOf(listener), handle);
    EXPECT_EQ(WindowMessages::send(handle, 2157, 40, 2, QStringLiteral("at once")), 42);
    // The thread is joined before the main loop runs again, so the message has to wait in the
    // queue until pumpUntil delivers it.
    std::thread([&] { EXPECT_TRUE(WindowMessages::post(handle, 2157, 0, 0, QStringLiteral("queued"))); }).join();
    EXPECT_TRUE(pumpUntil([&] { return listener->texts.size() == 2; }, 5000));

    // This message is still waiting when its object retires, and must then be dropped: the count
    // of texts stays at 2.
    WindowMessages::post(handle, 1);
    retire(listener);
    EXPECT_EQ(WindowMessages::send(handle, 1, 1, 1), 0) << "a retired object got a message";
    QCoreApplication::processEvents();
    EXPECT_EQ(listener->texts.size(), 2);
    // processEvents leaves deferred deletions alone here, so the retired object goes at this line;
    // from then on even posting to its handle fails.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(WindowMessages::post(handle, 1));
    // A new object may land at the old address, yet must not inherit the handle.
    Listener next;
    EXPECT_NE(WindowMessages::handleOf(&next), handle);
}

TEST(ProgramApplication, EndsExceptionsOfHandlersAndGoesOn)
{
    QStringList told;
    setExceptionHandler([&](const std::exception &error) { told << errorText(error); });
    bool after = false;
    QTimer::singleShot(0, [] { throw Error(QStringLiteral("from a timer")); });
    // Fires after the throwing timer, so it shows that the loop survived the exception.
    QTimer::singleShot(1, [&] { after = true; });
    EXPECT_TRUE(pumpUntil([&] { return after; }, 5000));
    setExceptionHandler(nullptr);
    EXPECT_EQ(told, QStringList(QStringLiteral("from a timer")));
}

TEST(ProgramApplication, KeypadDecimalTypesACommaAndFiltersSeeKeysFirst)
{
    QLineEdit edit;
    edit.show();
    QTest::keyClick(&edit, Qt::Key_1);
    QTest::keyClick(&edit, Qt::Key_Period, Qt::KeypadModifier);
    {
        // The filter lasts as long as this owner. It swallows the first 2 and lets 5 pass; after
        // the block the next 2 is typed, which gives "1,52".
        QObject owner;
        application().addKeyFilter(&owner, [](QObject *, QKeyEvent &key) { return key.key() == Qt::Key_2; });
        QTest::keyClick(&edit, Qt::Key_2);
        QTest::keyClick(&edit, Qt::Key_5);
    }
    QTest::keyClick(&edit, Qt::Key_2);
    EXPECT_EQ(edit.text().toStdString(), "1,52");
}

TEST(HeldKeys, FollowKeysAndButtons)
{
    QLineEdit edit;
    edit.show();
    HeldKeys::clear();
    QTest::keyPress(&edit, Qt::Key_Down);
    EXPECT_TRUE(HeldKeys::isDown(40));
    EXPECT_TRUE(HeldKeys::isArrowDown());
    QTest::keyRelease(&edit, Qt::Key_Down);
    EXPECT_FALSE(HeldKeys::isArrowDown());
    // The mode may be either at the start, so the test looks for a change and then sets it back to
    // false.
    const bool before = HeldKeys::isOverwriting();
    QTest::keyClick(&edit, Qt::Key_Insert);
    EXPECT_NE(HeldKeys::isOverwriting(), before);
    HeldKeys::setOverwriting(false);
    QTest::mousePress(&edit, Qt::LeftButton);
    EXPECT_TRUE(HeldKeys::isMouseButtonDown());
    QTest::mouseRelease(&edit, Qt::LeftButton);
    EXPECT_FALSE(HeldKeys::isMouseButtonDown());
}

TEST(PumpUntil, EndsWithTheTime)
{
    // The condition stays false, so the wait has to give up after 30 milliseconds.
    EXPECT_FALSE(pumpUntil([] { return false; }, 30));
    std::atomic_bool set = false;
    std::thread other([&] { set = true; });
    EXPECT_TRUE(pumpUntil([&] { return bool(set); }, 5000));
    other.join();
}

} // namespace
