#include "local_settings.h"

#include "common/paint/colours.h"
#include "common/settings/client_configuration.h"
#include "graphic/card/graphic_session.h"

namespace {

constexpr int MostCards = 30;

struct Flag
{
    const char *group;
    const char *key;
    bool DisplaySettings::*field;
    bool standard;
};

constexpr Flag flags[] = {
    {"Visualizzazione", "TreeIndex", &DisplaySettings::treeIndex, false},
    {"Visualizzazione", "ShowHeader", &DisplaySettings::showHeader, true},
    {"Visualizzazione", "ShowBtns", &DisplaySettings::showButtons, true},
    {"Visualizzazione", "ShowMenu", &DisplaySettings::showMenu, true},
    {"Visualizzazione", "Modal", &DisplaySettings::modal, false},
    {"Visualizzazione", "Dialog", &DisplaySettings::dialog, false},
    {"Visualizzazione", "DefSFI", &DisplaySettings::reloadInPlace, false},
    {"Visualizzazione", "UpDown", &DisplaySettings::arrowsMoveFocus, false},
    {"Debug", "PerfLog", &DisplaySettings::performanceLog, false},
};

constexpr std::pair<const char *, BgrColour DisplayPalette::*> colours[] = {
    {"Yellow", &DisplayPalette::yellow},
    {"Green", &DisplayPalette::green},
    {"Gray", &DisplayPalette::gray},
    {"Red", &DisplayPalette::red},
    {"Selection", &DisplayPalette::selection},
    {"Blue", &DisplayPalette::blue},
    {"White", &DisplayPalette::white},
};

} // namespace

int applyLocalSettings(const XmlDocument &settings)
{
    const auto text = [&settings](const char *group, const char *key, const QString &standard = {}) {
        return settingIn(settings, QString::fromLatin1(group), QString::fromLatin1(key), standard);
    };
    DisplaySettings display;
    for (const Flag &flag : flags) {
        const QString value = text(flag.group, flag.key, flag.standard ? QStringLiteral("Yes") : QStringLiteral("No"));
        display.*flag.field = value.compare(QLatin1String("Yes"), Qt::CaseInsensitive) == 0;
    }
    display.positionX = text("Visualizzazione", "PosX");
    display.positionY = text("Visualizzazione", "PosY");
    GraphicSession::current().display = display;

    DisplayPalette palette;
    for (const auto &[key, field] : colours) {
        if (const QString colour = text("Colori", key); !colour.isEmpty())
            palette.*field = UI_StrToColor(colour);
    }
    DisplayPalette::setCurrent(palette);

    const int most = text("Visualizzazione", "NrMaxForm").toInt();
    return most > 0 ? most : MostCards;
}
