/*
 * Checks that a callback falls silent when its owner is gone and outlives its own deletion during
 * a call.
 */
#include "toolkit/core/callback.h"

#include <gtest/gtest.h>

namespace {

struct Card : QObject
{
    int twice(int value) { return value * 2 + objectName().size(); }
};

TEST(Callback, AnswersNothingWithoutAFunctionOrItsOwner)
{
    toolkit::Callback<int(int)> callback;
    EXPECT_FALSE(callback);
    EXPECT_EQ(callback(1), 0);

    auto card = std::make_unique<Card>();
    callback = {card.get(), &Card::twice};
    const auto other = callback;
    EXPECT_TRUE(callback);
    EXPECT_EQ(callback(4), 8);
    card.reset();
    EXPECT_FALSE(callback);
    // The copy watches the owner too, so it answers the default value, 0.
    EXPECT_EQ(other(4), 0);
    callback = [](int value) { return value + 1; };
    EXPECT_EQ(callback(1), 2);
}

TEST(Callback, MayEndWhoeverHoldsIt)
{
    auto holder = std::make_unique<toolkit::Callback<QString()>>();
    const QString answer(100, u'x');
    *holder = [&holder, answer] {
        // Destroys the callback while its function runs; the captured answer must stay readable
        // until the return.
        holder.reset();
        return answer;
    };
    EXPECT_EQ((*holder)(), answer);
}

} // namespace
