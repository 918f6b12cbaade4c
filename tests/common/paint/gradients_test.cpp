/*
 * Paints gradients into one off-screen picture and reads single pixels back. Later fills cover the
 * whole picture, so nothing of the earlier ones shows through.
 */
#include "common/paint/gradients.h"

#include <QImage>
#include <QPainter>
#include <gtest/gtest.h>

namespace {

TEST(Gradients, RunFromTopToBottomOfTheArea)
{
    QImage picture(10, 40, QImage::Format_RGB32);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    const BgrColour black;
    const BgrColour red = BgrColour::fromRgb(200, 0, 0);
    const BgrColour green = BgrColour::fromRgb(0, 200, 0);
    const BgrColour blue = BgrColour::fromRgb(0, 0, 200);

    // The area holds rows 10 to 29, so rows 9 and 30 stay white, and row 20, about halfway, has
    // about half of the red 200.
    UI_GradientFill(painter, QRect(0, 10, 10, 20), black, red);
    EXPECT_EQ(picture.pixelColor(5, 9), Qt::white);
    EXPECT_LT(picture.pixelColor(5, 10).red(), 10);
    EXPECT_NEAR(picture.pixelColor(5, 20).red(), 100, 10);
    EXPECT_GT(picture.pixelColor(5, 29).red(), 190);
    EXPECT_EQ(picture.pixelColor(5, 30), Qt::white);

    // Four colours make two gradients: red is reached at row 19, and row 20 starts afresh with
    // green.
    UI_GradientFill(painter, picture.rect(), black, red, green, blue);
    EXPECT_GT(picture.pixelColor(5, 19).red(), 180);
    EXPECT_GT(picture.pixelColor(5, 20).green(), 180);
    EXPECT_GT(picture.pixelColor(5, 39).blue(), 180);

    UI_PaintSelectionGradient(painter, picture.rect(), {.loaded = true, .mouseOver = true, .selected = true});
    EXPECT_NEAR(picture.pixelColor(5, 0).blue(), 170, 3);
    UI_PaintSelectionGradient(painter, picture.rect(), {.loaded = true, .mouseOver = true});
    EXPECT_NEAR(picture.pixelColor(5, 0).blue(), 235, 3);
}

} // namespace
