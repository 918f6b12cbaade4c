/*
 * Checks the basic services that the rest of the toolkit builds on: stopping exceptions at a
 * handler's edge, telling retired objects from living ones, running code on the main thread and
 * translating key codes.
 */
#include "toolkit/core/call_handler.h"
#include "toolkit/core/error.h"
#include "toolkit/core/liveness.h"
#include "toolkit/core/main_thread.h"
#include "toolkit/core/virtual_keys.h"

#include <QCoreApplication>
#include <QStringList>
#include <gtest/gtest.h>
#include <thread>

using namespace toolkit;

namespace {

TEST(CallHandler, EndsEveryExceptionAndKeepsSilentAbortSilent)
{
    QStringList told;
    setExceptionHandler([&](const std::exception &error) { told << errorText(error); });
    EXPECT_TRUE(callHandler([] {}));
    EXPECT_FALSE(callHandler([] { throw Error(QStringLiteral("perché")); }));
    EXPECT_FALSE(callHandler([] { throw SilentAbort(); }));
    // Something that is no std::exception is still told, as "unknown exception".
    EXPECT_FALSE(callHandler([] { throw 1; }));
    // A handler that throws in its turn must not let that exception out either.
    setExceptionHandler([](const std::exception &) { throw Error(QStringLiteral("again")); });
    EXPECT_FALSE(callHandler([] { throw Error(QStringLiteral("lost")); }));
    setExceptionHandler(nullptr);
    EXPECT_EQ(told, QStringList({QStringLiteral("perché"), QStringLiteral("unknown exception")}));
}

TEST(Liveness, RetiredObjectsAreGoneWithAllThatTheyHold)
{
    QPointer<QObject> card = new QObject;
    // A child of card, so retiring card makes it count as gone as well, although both still exist
    // until the deferred deletion is carried out.
    QPointer<QObject> section = new QObject(card);
    EXPECT_TRUE(isAlive(section));
    retire(card);
    // Retiring twice must do no harm.
    retire(card);
    EXPECT_FALSE(isAlive(section));
    EXPECT_TRUE(section) << "deleted under its running handler";
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(section);
    EXPECT_FALSE(isAlive(section));
    QObject other;
    EXPECT_TRUE(isAlive(&other));
}

TEST(MainThread, RunsTheBodyAndBringsBackWhatItThrows)
{
    std::atomic_int done = 0;
    std::string failure;
    std::thread worker([&] {
        bool ranOnMain = false;
        EXPECT_TRUE(onMainThread([&] { ranOnMain = isMainThread(); }));
        EXPECT_TRUE(ranOnMain);
        try {
            // The exception is thrown on the main thread and has to come out here, in the worker.
            onMainThread([] { throw Error(QStringLiteral("from main")); });
        } catch (const Error &error) {
            failure = error.what();
        }
        done = 1;
    });
    // The worker waits for the main thread, which therefore has to keep handling events; joining
    // at once would block both for good.
    while (!done)
        QCoreApplication::processEvents();
    worker.join();
    EXPECT_EQ(failure, "from main");
}

TEST(VirtualKeys, GoBothWays)
{
    for (int code : {8, 9, 13, 27, 33, 34, 40, 46, 65, 90, 48, 57, 93, 112, 123, 124, 135, 188})
        EXPECT_EQ(virtualKeyOf(qtKeyOf(code)), code);
    // The keypad modifier leads to codes of their own for the same Qt keys.
    EXPECT_EQ(virtualKeyOf(Qt::Key_Period, Qt::KeypadModifier), 110);
    EXPECT_EQ(virtualKeyOf(Qt::Key_7, Qt::KeypadModifier), 103);
    EXPECT_EQ(qtKeyOf(7), int(Qt::Key_unknown));
    for (int code : {112, 123, 93}) {
        // A function key with Shift has a single code of its own: 93 becomes 138, and unshiftedKey
        // takes it apart into 93 and Shift again. An ordinary code such as 13 reports no Shift.
        const KeyWithShift back = unshiftedKey(shiftedFunctionKey(code));
        EXPECT_TRUE(back.shift);
        EXPECT_EQ(back.virtualKey, code);
    }
    EXPECT_EQ(shiftedFunctionKey(93), 138);
    EXPECT_FALSE(unshiftedKey(13).shift);
}

} // namespace
