/*
 * Exercises TUIGetImage, which turns a type, a parameter and a code into a picture from an icon
 * folder, a file, the host or a download, or draws it from the code. The fixture points it at
 * temporary folders and replaces the host by a function that logs requests in asked and replies
 * through answer. Test pictures have one colour each, so a single pixel tells which source was
 * used. Order matters within a test, since lookups fill a cache that later ones see.
 */
#include "common/card/host_requests.h"
#include "common/card/object_key.h"
#include "common/images/image_provider.h"
#include "common/images/picture_file.h"
#include "common/images/remote_images.h"
#include "common/xml/xml_document.h"
#include "platform/native_path.h"
#include "tests/support/http_server.h"
#include "tests/support/message_recorder.h"
#include "toolkit/core/error.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>
#include <gtest/gtest.h>

namespace {

constexpr QRgb Red = 0xffff0000;
constexpr QRgb Green = 0xff00ff00;
constexpr QRgb Blue = 0xff0000ff;

class ImageProvider : public testing::Test
{
protected:
    ImageProvider()
    {
        provider.DirIcon = folder.path() + "/ico/";
        provider.DirImage = folder.path() + "/img/";
        provider.CacheActive = true;
        // hostRequests() is shared by the process and the callback refers to this fixture, so the
        // destructor has to reset it. Without an answer the host replies with an empty text.
        hostRequests().syncCall = [this](const HostRequest &request) {
            asked << request.id + ' ' + request.function;
            return answer ? answer(request) : QString();
        };
    }
    ~ImageProvider() override { hostRequests() = {}; }

    // A picture of one colour with a white corner.
    QString makePicture(const QString &name, QRgb colour)
    {
        const QString path = folder.path() + '/' + name;
        QDir().mkpath(QFileInfo(path).path());
        QImage picture(16, 16, QImage::Format_RGB32);
        picture.fill(colour);
        // The white corner is there for the check that white turns transparent in icons.
        picture.setPixel(0, 0, 0xffffffff);
        EXPECT_TRUE(picture.save(path)) << name.toStdString();
        return path;
    }

    QRgb icon(const char *type, const char *parameter, const char *code, bool allowCached = true)
    {
        return colourOf(provider.GetImage(type, parameter, code, ImgIcon, allowCached));
    }
    QRgb image(const char *type, const char *parameter, const QString &code, bool allowCached = true)
    {
        return colourOf(provider.GetImage(type, parameter, code, ImgImage, allowCached));
    }
    // A null picture gives 0, which an opaque pixel cannot be because its alpha is 255. The point
    // 8,8 is well clear of the white corner.
    static QRgb colourOf(const QImage &picture) { return picture.isNull() ? 0 : picture.pixel(8, 8); }

    QTemporaryDir folder;
    TUIGetImage provider;
    QStringList asked;
    std::function<QString(const HostRequest &)> answer;
};

TEST_F(ImageProvider, FindsIconsFromTheirOwnFileToTheDefault)
{
    // The lookup goes from the special to the general. CN;CLI;000002 has no file and gets
    // Default.png of its folder; CN;FOR;1 has no such folder and gets the icon of its object type,
    // OG/CN/FOR.png; AR;ART;1 ends at OG/OG/AR.png.
    makePicture("ico/CN/CLI/000001.png", Red);
    makePicture("ico/CN/CLI/Default.png", Green);
    makePicture("ico/OG/OG/AR.png", Blue);
    // Some codes cannot be file names as they stand: *F03 is looked up as -F03, and prn as
    // PRN-PRN.
    makePicture("ico/J1/KEY/-F03.png", Blue);
    makePicture("ico/VO/COD_AGG/000012.png", Green);
    makePicture("ico/CN/CLI/PRN-PRN.png", Blue);
    makePicture("ico/OG/CN/FOR.png", 0xff123456);
    const struct
    {
        const char *type;
        const char *parameter;
        const char *code;
        QRgb colour;
    } cases[] = {
        {"CN", "CLI", " 000001 ", Red},
        {"cn", "cli", "000001", Red},
        {"CN", "CLI", "000002", Green},
        {"CN", "CLI", "prn", Blue},
        {"CN", "CLI", "COM0", Green},
        {"CN", "FOR", "1", 0xff123456},
        {"OG", "", "CNFOR", 0xff123456}, // the object type itself
        {"AR", "ART", "1", Blue},
        {"J1", "KEY", "*F03", Blue},
        {"J1", "Pathfile", "verde", Green},
        {"J1", "COL", "R255G000B000", Red},
        {"XX", "", "1", 0},
        {"", "CLI", "000001", 0},
        {"CN", "..", "..", 0},
    };
    for (const auto &c : cases)
        EXPECT_EQ(icon(c.type, c.parameter, c.code), c.colour) << c.type << ';' << c.parameter << ';' << c.code;
    // The corner pixel was saved as opaque white, so an alpha of 0 can only come from loading it
    // as an icon.
    EXPECT_EQ(provider.GetImage("CN", "CLI", "000001", ImgIcon).pixelColor(0, 0).alpha(), 0) << "white is transparent";
    EXPECT_TRUE(asked.isEmpty()) << "icons never ask the host";
}

TEST_F(ImageProvider, ReadsFilesOnceUnlessToldOtherwise)
{
    const QString file = makePicture("photo.png", Red);
    makePicture("ico/CN/CLI/1.png", Red);
    EXPECT_EQ(image("J1", "PATHFILE", file), Red);
    EXPECT_EQ(icon("CN", "CLI", "1"), Red);
    // There is no file for code 2 yet. This lookup puts the miss into the cache, which the later
    // check needs.
    EXPECT_EQ(icon("CN", "CLI", "2"), 0u);

    makePicture("photo.png", Green);
    makePicture("ico/CN/CLI/1.png", Green);
    makePicture("ico/CN/CLI/2.png", Green);
    EXPECT_EQ(image("J1", "PATHFILE", file), Red);
    EXPECT_EQ(icon("CN", "CLI", "1"), Red);
    EXPECT_EQ(icon("CN", "CLI", "2"), 0u) << "missing icons are remembered";
    EXPECT_EQ(image("J1", "PATHFILE", file, false), Green);
    EXPECT_EQ(image("J1", "PATHFILE", file), Green) << "the cache holds the new picture";
    // Only clearing the cache makes the provider look for 2.png again.
    provider.ClearIconCache();
    EXPECT_EQ(icon("CN", "CLI", "2"), Green);

    // Green is still cached at this point, so Blue shows that the cache is not consulted when
    // switched off.
    provider.CacheActive = false;
    makePicture("photo.png", Blue);
    EXPECT_EQ(image("J1", "PATHFILE", file), Blue);
}

TEST_F(ImageProvider, AsksTheHostForPicturesOfObjects)
{
    const QString file = makePicture("shared/000001.png", Red);
    answer = [&](const HostRequest &request) {
        // The leading blank checks that the host's answer is trimmed before it is used as a path.
        return request.function.contains("IMG:CN;CLI;000001") ? ' ' + platform::NativePath::toStored(file) : QString();
    };
    EXPECT_EQ(image("CN", "CLI", "000001"), Red);
    EXPECT_EQ(image("CN", "CLI", "000001"), Red);
    EXPECT_EQ(asked.size(), 1);
    EXPECT_EQ(image("CN", "CLI", "000002"), 0u);
    EXPECT_EQ(image("CN", "CLI", "000002"), 0u);
    // One request was for 000001, whose second lookup came from the cache, and two were for
    // 000002.
    EXPECT_EQ(asked.size(), 3) << "missing pictures are asked again";
    EXPECT_EQ(platform::NativePath::toNative(GetServerImageFolder("CN", "CLI", "000001")), folder.path() + "/shared/");
}

TEST_F(ImageProvider, HasTheHostCopyAddresses)
{
    answer = [this](const HostRequest &request) {
        // Plays the host's part: the target is the text between 2(J1;PATHFILE; and the next
        // closing bracket, and the picture is copied there. The reply stays empty because the file
        // itself is the result.
        const QString target = request.function.section("2(J1;PATHFILE;", 1).section(')', 0, 0);
        EXPECT_TRUE(QFile::copy(makePicture("source.png", Blue), platform::NativePath::toNative(target)));
        return QString();
    };
    EXPECT_EQ(image("J1", "PATHFILE", "http://pictures/a%20b/logo.png"), Blue);
    ASSERT_EQ(asked.size(), 1);
    EXPECT_TRUE(asked[0].startsWith("GETIMAGEFROMURL F(INT;JA_00_05;CPY) 1(J1;URL;http://pictures/a%20b/logo.png) 2("));
    EXPECT_TRUE(asked[0].endsWith(") P(FODIR(1)OVERW(1)SIL(1))"));

    answer = nullptr;
    // ImageUrlToFile replaces the address in its argument by a local file name. None of these
    // addresses offers a usable ending: one has its dot before a slash, one before a backslash,
    // one has no dot. They get .png, and that must be the only dot in the name.
    for (QString name : {"http://x/.a/b", "http://x/a.\\b", "http://x/pictures?id=5"}) {
        EXPECT_TRUE(ImageUrlToFile(name));
        EXPECT_TRUE(name.startsWith(pictureFolder() + "I_TXT_") && name.endsWith(".png")) << name.toStdString();
        EXPECT_EQ(name.mid(pictureFolder().size()).count('.'), 1);
    }
    // With no host function set there is nobody to fetch the file, so the call reports failure.
    hostRequests().syncCall = nullptr;
    QString name = "http://x/a.png";
    EXPECT_FALSE(ImageUrlToFile(name));
}

TEST_F(ImageProvider, DownloadsAddressesOfOtherObjects)
{
    QFile file(makePicture("logo.png", Green));
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const HttpServer server({{"/logo.png", file.readAll()}});
    EXPECT_EQ(image("CN", "../x", server.url("logo.png")), Green) << "the ending is no path";
    EXPECT_EQ(image("CN", "../x", server.url("logo.png")), Green);
    // The second lookup was served from the cache, so the server saw a single request.
    EXPECT_EQ(server.requests().size(), 1u);
    // A failed download throws, unlike a missing file or host picture, which gives a null image.
    EXPECT_THROW(image("CN", "png", server.url("none.png")), toolkit::Error);
    EXPECT_TRUE(asked.isEmpty());
}

TEST_F(ImageProvider, DecodesByTheNameOfTheFile)
{
    // The red part is compared with a bound instead of the exact colour because JPEG changes
    // colours slightly.
    for (const char *name : {"a.png", "a.jpg", "a.bmp", "a.tif", "a.TIFF", "a.ico"})
        EXPECT_GT(qRed(image("J1", "PATHFILE", makePicture(name, Red))), 250) << name;
    EXPECT_EQ(image("J1", "PATHFILE", makePicture("a.jpeg", Red)), 0u);
    // PNG bytes under a jpg name are not recognised, because the name and not the content chooses
    // the decoder.
    QFile::copy(makePicture("b.png", Red), folder.path() + "/b.jpg");
    EXPECT_EQ(image("J1", "PATHFILE", folder.path() + "/b.jpg"), 0u);

    MessageRecorder messages;
    QFile broken(folder.path() + "/broken.gif");
    // The six bytes are a GIF signature without a picture behind it, so decoding starts and fails.
    ASSERT_TRUE(broken.open(QIODevice::WriteOnly) && broken.write("GIF89a") == 6);
    broken.close();
    EXPECT_EQ(image("J1", "PATHFILE", broken.fileName()), 0u);
    EXPECT_EQ(image("J1", "PATHFILE", broken.fileName()), 0u);
    EXPECT_TRUE(messages.shown.isEmpty()) << "a box would let events run in the caller";
    // Two failed lookups lead to one message, and it appears only once events are processed.
    QCoreApplication::processEvents();
    EXPECT_EQ(messages.shown.size(), 1);

    makePicture("ico/OK.png", Green);
    EXPECT_EQ(image("J4", "ICO", "OK"), Green) << "a name without ending is an icon file";
    EXPECT_EQ(image("J4", "BAR", R"(R255G0B0;100)"), Red);
    // The raw string keeps both backslashes of each pair. The point 8,8 near the corner is outside
    // the pie and stays opaque white, unlike white in an icon file, while 50,10 lies within it.
    EXPECT_EQ(icon("J4", "PIE", R"(100\\0\\1)"), 0xffffffffu);
    EXPECT_EQ(provider.GetImage("J4", "PIE", R"(100\\0\\1)", ImgIcon).pixel(50, 10), 0xff008000u);
}

TEST_F(ImageProvider, PreloadsInTheBackground)
{
    makePicture("ico/J1/KEY/F1.png", Red);
    // A jpg does not count as an icon, so this one must stay unknown even after preloading.
    makePicture("ico/J1/KEY/x.jpg", Red);
    // The extra folder shows that images are also found deeper below their parameter.
    makePicture("img/TA/CN/CLI/deep/7.jpg", Red);
    makePicture("ico/CN/CLI/1.png", Green);
    // Reading this icon before preloading starts lets the end of the test show that preloading
    // adds to the cache and does not replace it.
    EXPECT_EQ(icon("CN", "CLI", "1"), Green);
    provider.PreLoadIcons("J1");
    provider.PreLoadImages("TA");
    // Asking repeatedly works because missing images, unlike icons, are not remembered, so an
    // early miss does no harm.
    EXPECT_TRUE(QTest::qWaitFor([&] { return qRed(image("CN", "CLI", "7")) > 250; }));
    // Polling for the icon would prove nothing while its file can still be read, so a fixed wait
    // comes before the folder is removed.
    QTest::qWait(100);
    QDir(folder.path() + "/ico").removeRecursively();
    EXPECT_EQ(icon("J1", "KEY", "f1"), Red) << "found without its file";
    EXPECT_EQ(icon("J1", "KEY", "x"), 0u);
    EXPECT_EQ(icon("CN", "CLI", "1"), Green) << "what was read before is still there";

    // This provider is destroyed right after its preloading has begun, so its end must cope with
    // work still under way.
    TUIGetImage closing;
    closing.DirIcon = provider.DirIcon;
    closing.CacheActive = true;
    closing.PreLoadIcons("J1");
}

TEST_F(ImageProvider, TakesIconsFromTheReferencesOfNodes)
{
    makePicture("ico/CN/CLI/Default.png", Red);
    makePicture("ico/J1/KEY/-GRU.png", Green);
    const QString file = makePicture("logo.png", Blue);
    XmlDocument document;
    ASSERT_TRUE(document.load("<a><x i='J1;KEY;*GRU' I='no'/><x I='" + file + "'/><x/></a>"));
    const XmlNode root = document.root();
    const ObjectKey customer{.type = "CN", .parameter = "CLI", .code = "1"};
    EXPECT_EQ(colourOf(provider.iconFor(root.child(0), customer)), Green);
    EXPECT_EQ(colourOf(provider.iconFor(root.child(1), customer)), Blue);
    EXPECT_EQ(colourOf(provider.iconFor(root.child(2), customer)), Red);
    // Without a reference and without an object there is nothing to look up.
    EXPECT_TRUE(provider.iconFor(root.child(2), {}).isNull());
}

TEST_F(ImageProvider, AnswersTheBytesOfFiles)
{
    const QString file = makePicture("photo.png", Red);
    QString path;
    // The call returns the encoded file and writes the path it came from into path; its last
    // argument asks for a gray version.
    const QByteArray bytes = provider.GetImageStream("J4", "ICO", file, ImgImage, path, true, false);
    EXPECT_EQ(colourOf(QImage::fromData(bytes)), Red);
    EXPECT_EQ(path, file);
    const QByteArray gray = provider.GetImageStream("J4", "ICO", file, ImgImage, path, true, true);
    EXPECT_EQ(colourOf(QImage::fromData(gray)), 0xff4c4c4c); // 0.3 of the red, 76.5 to the even side
    EXPECT_EQ(asked.size(), 1);

    provider.GetImageStream("OG", "CN", "CLI", ImgIcon, path, true, false);
    // For type OG the request names the object type itself: OG;CN;CLI becomes CN;CLI with an empty
    // code. Icons do ask the host on this way, unlike with GetImage.
    EXPECT_TRUE(asked.last().contains("IMG:CN;CLI;)")) << asked.last().toStdString();
    makePicture("ico/OK.png", Green);
    // OK has no ending, so it is taken as an icon name even under PATHFILE.
    EXPECT_EQ(colourOf(QImage::fromData(provider.GetImageStream("J1", "PATHFILE", "OK", ImgImage, path, true, false))),
        Green);
    // Where no picture is found the bytes stay empty, even when gray is asked for.
    EXPECT_TRUE(provider.GetImageStream("CN", "CLI", "9", ImgImage, path, true, true).isEmpty());
}

} // namespace
