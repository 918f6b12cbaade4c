/*
 * Turns the attributes of a setup node into a GridSettings by means of one table of entries. Each
 * entry ties the name of an attribute to a member and to the way its text is read: as text, flag,
 * number, choice of words or through a converter of its own. The two converters for colours stand
 * first, and the table hands them over as functions. gridSetupReader() builds the table at its
 * first call and gives out that same one afterwards.
 */
#include "grid_settings.h"

#include "common/text/fields.h"

namespace {

using Settings = GridSettings;

// The outer optional tells whether the text gave a result, the inner one is the member's own type,
// in which "no colour" is a value too.
std::optional<std::optional<BgrColour>> colourOf(const QString &text)
{
    return UI_StrToColor(text);
}

// "COLOUR1|COLOUR2"; what is no colour leaves the usual one.
std::optional<std::optional<Settings::Alternating>> rowColoursOf(const QString &text)
{
    // An empty text yields no pair, so it is not the same as a pair of the usual colours.
    if (text.isEmpty())
        return std::nullopt;
    // Starts as white and (100, 255, 255), the defaults of Alternating. From here on a pair is
    // returned even if neither entry can be read.
    Settings::Alternating colours;
    const auto read = [&text](int entry, BgrColour &colour) {
        bool found = false;
        const BgrColour read = UI_StrToColorEx(UI_ExtractString(text, entry, QLatin1Char('|')), found);
        // The flag decides, not the returned colour. With "x|COLOUR2" the first stays white and
        // the second is taken from the text.
        if (found)
            colour = read;
    };
    // Entries count from 1.
    read(1, colours.first);
    read(2, colours.second);
    return colours;
}

} // namespace

// The reference stays valid until the program ends, so callers may hold it.
const SetupReader<GridSettings> &gridSetupReader()
{
    // kept() comes after the entry it belongs to, as with "DftSort", "DftTotal" and "ColsWidth". A
    // new entry put between an attribute and its kept() would take the mark away from it. The
    // attribute names are the notation of stored setups; renaming a member is free, renaming a
    // text here makes existing setups lose that value.
    static const SetupReader<Settings> reader =
        SetupReader<Settings>()
            .text("DftGroup", &Settings::groups)
            .text("DftSort", &Settings::sort)
            .kept()
            .text("DftTotal", &Settings::totals)
            .kept()
            .text("Columns", &Settings::columns)
            .text("ColsWidth", &Settings::widths)
            .kept()
            .text("Filter", &Settings::filter)
            .flag("KeepSetup", &Settings::keepSetup)
            .flag("MatrixDisabled", &Settings::disabled)
            .number("MaxCells", &Settings::maxCells)
            .text("TableName", &Settings::tableName)
            .text("Formulas", &Settings::formulas)
            .plain()
            .text("Styles", &Settings::styles)
            .plain()
            .text("GroupState", &Settings::groupState)
            // look
            .text("FontName", &Settings::fontName)
            .kept()
            .value<std::optional<BgrColour>>("FontColor", &Settings::fontColour, colourOf)
            .kept()
            .number("FontSize", &Settings::fontSize)
            .kept()
            .value<std::optional<BgrColour>>("BackColor", &Settings::background, colourOf)
            .kept()
            .value<std::optional<Settings::Alternating>>("AltRowCol", &Settings::rowColours, rowColoursOf)
            .flag("ShowHeader", &Settings::showHeader)
            .kept()
            .flag("ShowFilter", &Settings::showFilter)
            .flag("ShowGroup", &Settings::showGroup)
            .flag("ShowTotal", &Settings::showTotal)
            .flag("ShowGrid", &Settings::showGrid)
            .yesOnly("ShowId", &Settings::showId)
            .flag("Icone", &Settings::cellIcons)
            .flag("IconeTesta", &Settings::headerIcons)
            .flag("HlRecord", &Settings::highlight)
            .number("RowHeight", &Settings::rowHeight)
            .yesOnly("ForceOneLine", &Settings::oneLine)
            .yesOnly("ShowMemoRows", &Settings::memoRows)
            .flag("AutoFit", &Settings::autoFit)
            .number("FixedLCol", &Settings::fixedLeft)
            .number("FixedRCol", &Settings::fixedRight)
            .number("FixedTRow", &Settings::fixedTop)
            .upperCaseText("ShowButtons", &Settings::buttons)
            // groups
            .flag("Expanded", &Settings::expanded)
            .flag("ShowGroupTitles", &Settings::groupTitles)
            .flag("AlignTotal", &Settings::alignTotals)
            .choice<GroupDecoding>("DecodeGroups", &Settings::decoding,
                {{QStringLiteral("YES"), GroupDecoding::Values},
                    {QStringLiteral("OGG"), GroupDecoding::ValuesAndObjects}})
            // use
            .flag("EnableSort", &Settings::sorts)
            .flag("Drag", &Settings::drags)
            .flag("SelFirst", &Settings::selectFirst)
            .flag("KeepPos", &Settings::keepPosition)
            .flag("CalcReload", &Settings::correctsPosition)
            .text("SelectRow", &Settings::selectRow)
            .number("SelectId", &Settings::selectId)
            .flag("DetailHint", &Settings::detailHint)
            .text("DetailHintText", &Settings::detailHintText)
            .plain();
    return reader;
}
