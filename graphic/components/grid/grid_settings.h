#pragma once

#include "common/card/setup_reader.h"
#include "common/paint/colours.h"

#include <QString>
#include <optional>

enum class GroupDecoding { No, Values, ValuesAndObjects };

// How a grid stands on the screen, in the notation of setups: entries divided by "|", columns named by their codes.
struct GridLayout
{
    QString groups; // "CLI|DAT,H": grouped by these columns, "H" hides one
    QString sort; // "CLI|DAT,D": "D" for descending
    QString totals; // "SUM(TOT)|COUNT(*ALL)"
    QString columns; // the visible ones in their order; empty: all
    QString widths; // "CLI=120", in pixels
    QString filter; // see filter_string.h
};

// What the setup of a section says of its grid.
struct GridSettings : GridLayout
{
    bool keepSetup = false; // at the next reload the present look counts, not the setup
    bool disabled = false;
    int maxCells = 150'000; // larger tables are not measured cell by cell
    QString tableName; // a table that other components share
    QString formulas; // further columns that are computed
    QString styles; // rules for colours and fonts of cells
    QString groupState; // which groups are open

    // Look
    QString fontName;
    std::optional<BgrColour> fontColour;
    int fontSize = 0;
    std::optional<BgrColour> background;
    struct Alternating
    {
        BgrColour first = BgrColour::fromRgb(255, 255, 255);
        BgrColour second = BgrColour::fromRgb(100, 255, 255);
    };
    std::optional<Alternating> rowColours;
    bool showHeader = true;
    bool showFilter = false; // buttons in the headers
    bool showGroup = false; // the strip to group by
    bool showTotal = false;
    bool showGrid = true;
    bool showId = false;
    bool cellIcons = true;
    bool headerIcons = true;
    bool highlight = false; // of the focused row
    int rowHeight = 0;
    bool oneLine = true;
    bool memoRows = false;
    bool autoFit = true;
    int fixedLeft = 0, fixedRight = 0; // columns that do not scroll
    int fixedTop = 0; // rows that stand in the header
    QString buttons; // where the grid's own bar stands

    // Groups
    bool expanded = false;
    bool groupTitles = true;
    bool alignTotals = true; // in the rows of groups below their columns; else in footers of their own
    GroupDecoding decoding = GroupDecoding::No;

    // Use
    bool sorts = true;
    bool drags = true;
    bool selectFirst = false;
    bool keepPosition = false;
    bool correctsPosition = false; // by the rows that a reload added before it
    QString selectRow; // from 1, or "*LAST"
    int selectId = 0;
    bool detailHint = false;
    QString detailHintText;
};

// Font, header, sort, totals and widths stay as they were when the node does not mention them.
const SetupReader<GridSettings> &gridSetupReader();
