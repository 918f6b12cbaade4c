/*
 * Puts the version data of a program or library into words. VersionResource does the reading; here
 * its numbers become names and flags, and its texts are picked by name from the first translation.
 * A file without such data gives the empty record, before its type is even looked up.
 */
#include "version_resource.h"

#include <QMimeDatabase>

namespace {

const char *const driverKinds[] = {"Unknown Driver", "Printer Driver", "Keyboard Driver", "Language Driver",
    "Display Driver", "Mouse Driver", "Network Driver", "System Driver", "InstallableDriver", "Sound Driver",
    "Communications Driver"};
const char *const fontKinds[] = {"Unknown Font", "Raster Font", "Vector Font", "Truetype Font"};

// A subtype beyond its list counts as the first, unknown entry. Only drivers and fonts use the
// lists; for type 5 the subtype is shown as eight hexadecimal digits, 33 as "00000021", and types
// that are not named here give an empty text.
QString fileFunction(quint32 type, quint32 subtype)
{
    switch (type) {
    case 0:
        return QStringLiteral("Unknown");
    case 1:
        return QStringLiteral("Application");
    case 2:
        return QStringLiteral("DLL");
    case 3:
        return QLatin1String(driverKinds[subtype < std::size(driverKinds) ? subtype : 0]);
    case 4:
        return QLatin1String(fontKinds[subtype < std::size(fontKinds) ? subtype : 0]);
    case 5:
        return QStringLiteral("Virtual Defice Identifier = ") + QString::number(subtype, 16).rightJustified(8, u'0');
    case 7:
        return QStringLiteral("Static-link Library");
    default:
        return {};
    }
}

} // namespace

TFileVersionInfo UI_GetFileVersionInfo(const QString &fileName)
{
    TFileVersionInfo info;
    const VersionResource resource(fileName);
    if (!resource.exists())
        return info;
    const VersionResource::FixedInfo &fixed = resource.fixedInfo();
    info.FileType = QMimeDatabase().mimeTypeForFile(fileName).comment();
    info.FileFunction = fileFunction(fixed.fileType, fixed.fileSubtype);

    // value(0) gives an empty text when the file names no translation, where an index would fail.
    const QString translation = resource.translations().value(0);
    const std::pair<const char *, QString *> texts[] = {
        {"CompanyName", &info.CompanyName},
        {"FileDescription", &info.FileDescription},
        {"FileVersion", &info.FileVersion},
        {"InternalName", &info.InternalName},
        {"LegalCopyright", &info.LegalCopyRight},
        {"LegalTrademarks", &info.LegalTradeMarks},
        {"OriginalFilename", &info.OriginalFileName},
        {"ProductName", &info.ProductName},
        {"ProductVersion", &info.ProductVersion},
        {"Comments", &info.Comments},
        {"SpecialBuild", &info.SpecialBuildStr},
        {"PrivateBuild", &info.PrivateBuildStr},
    };
    for (const auto &[name, text] : texts)
        *text = resource.text(translation, QLatin1String(name));

    // A flag counts only if the mask declares it valid: flags 3 with mask 1 leave DebugBuild true
    // and PreRelease false.
    const quint32 flags = fixed.flags & fixed.flagsMask;
    info.DebugBuild = flags & 1;
    info.PreRelease = flags & 2;
    info.Patched = flags & 4;
    info.PrivateBuild = flags & 8;
    info.InfoInferred = flags & 16;
    info.SpecialBuild = flags & 32;
    return info;
}
