/*
 * Draws bars and pies from their text descriptions and compares single pixels, chosen mostly right
 * beside an edge so that a shift by one shows up. A description consists of parts separated by two
 * backslashes or a bar, which draw a stretch of colour or set height, shape, grid and marks for
 * the others. The last test compares nothing and saves a picture for the eye.
 */
#include "common/paint/chart_bitmaps.h"
#include "tests/support/pictures.h"

#include <QLabel>
#include <QPainter>
#include <gtest/gtest.h>

namespace {

const BgrColour Gray = BgrColour::fromRgb(128, 128, 128);
constexpr QRgb Red = 0xffff0000;
constexpr QRgb Blue = 0xff0000ff;
constexpr QRgb White = 0xffffffff;
constexpr QRgb Black = 0xff000000;

// At 100 pixels wide a percentage is also a column, and at 20 high 50 percent are 10 rows. A part
// up to 30 thus fills columns 0 to 29.
QImage bar(const char *spec, int percent = 0)
{
    return UI_CreateChartBitmap(spec, QSize(100, 20), Gray, percent);
}

TEST(ChartBitmap, DrawsWhatItsLinesSay)
{
    const struct
    {
        // Raw strings, so both backslashes reach the function. A part begins where the one before
        // ended. BCOLOR takes blue first, hence 255;0;0 is blue. Heights are counted by line, the
        // HEIGHT line included: in 100;50 the 100 falls to that line itself and the red part gets
        // 50, rows 10 to 19; the blue one, beyond the list, keeps the last height.
        const char *spec;
        int x;
        int y;
        QRgb colour;
    } cases[] = {
        {R"(R255G000B000;30\\*NONE;50\\R000G000B255;100)", 29, 10, Red},
        {R"(R255G000B000;30\\*NONE;50\\R000G000B255;100)", 30, 10, White},
        {R"(R255G000B000;30\\*NONE;50\\R000G000B255;100)", 50, 0, Blue},
        {R"(R255G000B000;30\\*NONE;50\\R000G000B255;100)", 99, 19, Blue},
        {R"(#F00;30)", 10, 10, White}, // such colours are no parts
        {R"(R255G0B0;1)", 2, 10, Red}, // never thinner than can be seen
        {R"(BCOLOR;255;0;0\\R255G0B0;30)", 50, 10, Blue},
        {R"(BCOLOR;1;x\\R255G0B0;30)", 50, 10, White},
        {R"(HEIGHT;100;50\\R255G0B0;30\\R0G0B255;60)", 10, 9, White}, // the HEIGHT line is the first
        {R"(HEIGHT;100;50\\R255G0B0;30\\R0G0B255;60)", 10, 10, Red},
        {R"(HEIGHT;100;50\\R255G0B0;30\\R0G0B255;60)", 40, 9, White}, // the last height goes on
        {R"(SHAPE;TRIR\\HEIGHT;100;50\\R255G0B0;100)", 90, 11, White},
        {R"(SHAPE;TRIR\\HEIGHT;100;50\\R255G0B0;100)", 10, 15, Red},
        {R"(SHAPE;TRIL;50\\R255G0B0;100)", 60, 10, White},
        {R"(SHAPE;TRIL;50\\R255G0B0;100)", 45, 10, Red},
        {R"(SHAPE;CIRCLE\\R255G0B0;100)", 50, 10, Red},
        {R"(SHAPE;CIRCLE\\R255G0B0;100)", 38, 10, White},
        {R"(R255G0B0;100\\AND\\R0G0B255;50)", 20, 10, Blue},
        {R"(R255G0B0;100|R0G0B255;50)", 20, 10, Blue},
        {R"(DIV;40;R255G0B0;2)", 42, 0, Red},
        {R"(DIV;40;R255G0B0;2)", 43, 0, White},
        {R"(SEP;40;;;50)", 40, 9, White},
        {R"(SEP;40;;;50)", 40, 10, Black},
        {R"(SEP;40;;;0)", 40, 19, Black},
        {R"(GRID;4)", 25, 14, Black},
        {R"(GRID;4)", 26, 18, White},
        {R"(GRID;999999999)", 99, 19, Black},
        {R"(ARW;50;R255G0B0)", 50, 17, Red},
    };
    for (const auto &c : cases)
        EXPECT_EQ(bar(c.spec).pixel(c.x, c.y), c.colour) << c.spec << " at " << c.x << ", " << c.y;
    // At 100 percent the mixing colour replaces the red completely, giving 128 in all channels. A
    // size without width results in a null image.
    EXPECT_EQ(bar("R255G0B0;100", 100).pixel(5, 5), 0xff808080);
    EXPECT_TRUE(UI_CreateChartBitmap("R255G0B0;100", QSize(0, 20), Gray, 0).isNull());
}

TEST(PieBitmap, SharesTheCircleClockwiseFromTheTop)
{
    // The first number is the diameter in percent: 80 of 40 pixels is 32, so the circle spans 4 to
    // 36 and row 2 stays white. The others are shares of a turn: 25 for the upper right quarter,
    // 25 for the lower right, none, and 50 for the left half.
    const QImage pie = UI_CreatePieBitmap(R"(80\\25\\25\\0\\50)", QSize(40, 40), Gray, 0);
    EXPECT_EQ(pie.pixel(26, 14), Red);
    EXPECT_EQ(pie.pixel(26, 26), 0xff008000);
    EXPECT_EQ(pie.pixel(12, 20), 0xff000080);
    EXPECT_EQ(pie.pixel(20, 2), White);
    // Shares that add up to nothing still give a full red circle. Its diameter follows the shorter
    // side, 20, so it covers columns 40 to 60 and leaves column 30 white.
    const QImage nothing = UI_CreatePieBitmap(R"(100\\0\\0)", QSize(100, 20), Gray, 0);
    EXPECT_EQ(nothing.pixel(50, 10), Red);
    EXPECT_EQ(nothing.pixel(30, 10), White);
}

TEST(ChartBitmap, CanBeLookedAt)
{
    const char *const specs[] = {
        R"(HEIGHT;60\\R120G190B120;30\\R240G200B90;70\\R210G90B80;100\\ARW;45;R40G90B200\\SEP;70;R0G0B0;1;90)",
        R"(SHAPE;TRIR\\R120G190B120;30\\R240G200B90;70\\GRID;10)",
        R"(SHAPE;CIRCLE\\R120G190B120;33\\R240G200B90;66\\R210G90B80;100)",
        R"(SHAPE;TRIL;90\\R120G190B120;33\\R240G200B90;66\\R210G90B80;100)",
    };
    QImage all(220, 200, QImage::Format_RGB32);
    all.fill(Qt::white);
    QPainter painter(&all);
    // Rows 30 apart leave 10 pixels between bars 20 high; the fourth ends at 120, within the 200.
    for (int i = 0; i < 4; ++i)
        painter.drawImage(10, 10 + 30 * i, UI_CreateChartBitmap(specs[i], QSize(100, 20), Gray, 0));
    painter.drawImage(120, 10, UI_CreatePieBitmap(R"(90\\20\\30\\10\\40)", QSize(90, 90), Gray, 0));
    painter.drawImage(120, 110, UI_CreatePieBitmap(R"(90\\20\\30\\10\\40)", QSize(90, 90), Gray, 60));
    QLabel label;
    label.setPixmap(QPixmap::fromImage(all));
    label.resize(all.size());
    savePictureOf(label, "charts", 2);
}

} // namespace
