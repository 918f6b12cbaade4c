/*
 * Checks where saved pictures end up, how a glyph gets its gray and tinted forms, and which shell
 * icons can be had. The session identity is kept outside the calls that use it, so the first test
 * sets it for one picture and clears it before it checks the result. The icon test also lays its
 * icons side by side in one picture for the eye.
 */
#include "common/images/glyph_effects.h"
#include "common/images/image_provider.h"
#include "common/images/picture_file.h"
#include "common/images/shell_icons.h"
#include "common/system/program_identity.h"
#include "platform/standard_folders.h"
#include "tests/support/pictures.h"

#include <QDir>
#include <QLabel>
#include <QPainter>
#include <gtest/gtest.h>

namespace {

TEST(PictureFile, StaysInTheFolderOfTheSession)
{
    const QString folder = platform::StandardFolders::temporary() + "/MIRVAL/";
    QLabel card("Orders");
    card.setStyleSheet("background: rgb(10, 200, 30)");
    card.resize(80, 30);
    const QString png = savePicture(card, "Order");
    EXPECT_TRUE(png.startsWith(folder + "Images/I_Order_")) << png.toStdString();
    EXPECT_EQ(QImage(png).pixel(79, 29), qRgb(10, 200, 30));

    // The slash becomes a dash, so "../7" stays one folder name, "..-7", instead of climbing a
    // level; the "a/b" of the picture turns into "a-b" likewise.
    setSessionIdentity({"../7", "user", ""});
    const QString jpeg = savePicture(card, "a/b", PictureFormat::Jpeg);
    setSessionIdentity({});
    EXPECT_TRUE(jpeg.startsWith(folder + "..-7/Images/I_a-b_") && jpeg.endsWith(".jpg")) << jpeg.toStdString();
    EXPECT_EQ(QImage(jpeg).size(), card.size());
}

TEST(GlyphEffects, GrayAndTint)
{
    QImage picture(1, 1, QImage::Format_ARGB32);
    picture.fill(qRgba(200, 100, 50, 255));
    // The result holds the picture on the left and its gray form on the right. The 125 matches
    // (200 + 50) / 2, the middle of the strongest and weakest channel; the mean of all three would
    // be 116.
    const QImage glyph = GetGlyphEx(picture);
    EXPECT_EQ(glyph.pixel(0, 0), qRgb(200, 100, 50));
    EXPECT_EQ(glyph.pixel(1, 0), qRgb(125, 125, 125));
    EXPECT_EQ(ApplyHotTrackEffect(picture, true).pixel(0, 0), qRgb(200, 91, 32));
    EXPECT_EQ(ApplyHotTrackEffect(picture, false).pixel(0, 0), qRgb(200, 100, 50));
    EXPECT_TRUE(GetGlyphEx(QImage()).isNull());
}

TEST(ShellIcons, CanBeLookedAt)
{
    QImage all(140, 30, QImage::Format_RGB32);
    all.fill(Qt::white);
    QPainter painter(&all);
    const QImage icons[] = {GetSystemIcon(4), GetSystemIcon(5), GetSystemIcon(-1),
        GetFileSystemIcon("PATHDIR", QDir::tempPath()), GetFileSystemIcon("PATHFILE", "/proc/self/exe")};
    // Steps of 24 leave 8 pixels between icons 16 wide; the fifth starts at 106 and ends before
    // 122, inside the 140.
    int x = 10;
    for (const QImage &icon : icons) {
        EXPECT_EQ(icon.size(), QSize(16, 16));
        painter.drawImage(x, 7, icon);
        x += 24;
    }
    QLabel label;
    label.setPixmap(QPixmap::fromImage(all));
    label.resize(all.size());
    savePictureOf(label, "shell_icons", 3);
    EXPECT_TRUE(GetSystemIcon(3).isNull());
    EXPECT_TRUE(GetFileSystemIcon("PATHFILE", QDir::tempPath()).isNull());
}

} // namespace
