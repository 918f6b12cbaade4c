// The cells of records: colours by what they hold, by rules and rows, and small pictures.
#include "common/card/object_types.h"
#include "common/images/image_provider.h"
#include "common/paint/chart_bitmaps.h"
#include "common/text/fields.h"
#include "common/text/numbers.h"
#include "common/text/translated_texts.h"
#include "data/value_forms.h"
#include "db_grid.h"

#include <QPainter>
#include <QStyleOption>

using toolkit::CellPaint;

namespace {

// Works out how each record's cell looks and draws what plain text cannot show. connectPainting
// ties the view's handlers to the methods here. paintDataCell starts from lookOf, which picks a
// colour by type and lets styledLook put styles and rules over it; then it mixes in row colours,
// marks, selection and highlight, settles the text and leaves pictures to paintPicture. m_styles
// keeps what it found for a record between calls, so it must forget this when the data change.
constexpr BgrColour Negative(0xFFCC99);
constexpr BgrColour Overflowing(0x8BD5FF);
constexpr BgrColour MarkedRow(0x8BD5FF);
constexpr BgrColour FocusTint(0x808080);
constexpr int Tint = 30; // percent

BgrColour colourOfNumber(double number)
{
    // Tested before the sign, so a negative number out of range also gets the colour for overflow.
    // Zero counts as positive.
    if (isOverflow(number))
        return Overflowing;
    return number < 0 ? Negative : DisplayPalette::current().green;
}

} // namespace

QFont tSchedaDbGrid::fontOf(const DisplayFont &look) const
{
    QFont shown = font();
    // An empty name or a size of 0 keeps that part of the grid's font. Bold, italic and underline
    // are set in either case, so a look without them removes them.
    if (!look.name.isEmpty())
        shown.setFamily(look.name);
    if (look.size > 0)
        shown.setPointSize(look.size);
    shown.setBold(look.bold);
    shown.setItalic(look.italic);
    shown.setUnderline(look.underline);
    return shown;
}

// Each source goes over the one before: column, row, rules of the setup, and styles that the data name for cells.
CellLook tSchedaDbGrid::styledLook(int record, int column, CellLook look) const
{
    const tColumnInfo *info = columnInfo(column);
    if (!info)
        return look;
    m_styles.applyNamed(info->fStyle, look);
    const tRowInfo *row = m_shown->rowInfo(record);
    if (row)
        m_styles.applyNamed(row->fStyle, look);
    // Rules may name fields, so they are given a function that fills in the values of this record.
    if (m_styles.hasRules())
        m_styles.applyRules(
            {column, record, [this, record](const QString &text) { return SubstituteFieldsValue(text, record); }},
            look);
    if (row && !row->fRowStyle.isEmpty()) {
        // fRowStyle holds one style name per document column, parted by bars. The parts are
        // counted from 1, hence the 1 added: with A||B, place 2 takes the third part, B. Columns
        // that the document lacks have a negative place and get none.
        if (const int place = m_shown->documentColumns().GetCiIndex(info); place >= 0)
            m_styles.applyNamed(UI_ExtractString(row->fRowStyle, place + 1, QLatin1Char('|')), look);
    }
    return look;
}

CellLook tSchedaDbGrid::lookOf(int record, int column) const
{
    CellLook look{m_settings.background.value_or(DisplayPalette::current().white), {}};
    look.font.colour = m_settings.fontColour.value_or(WindowTextColour);
    const tColumnInfo *info = columnInfo(column);
    if (!info)
        return look;
    // The type is asked for the record and not just the column. Numbers are coloured by sign and
    // other objects yellow, but pictures and radio buttons keep the plain background; styledLook
    // can still replace each of these.
    const QString type = DBGridGetObject(record, column);
    if (UI_IsNumericType(type))
        look.background = colourOfNumber(numberIn(record, column));
    else if (!type.isEmpty() && !UI_IsJ4Type(type) && type != QLatin1String("V2RADIO"))
        look.background = DisplayPalette::current().yellow;
    return styledLook(record, column, look);
}

void tSchedaDbGrid::connectPainting()
{
    handlers.paintCell = [this](CellPaint &cell) { paintDataCell(cell); };
    handlers.paintHeader = [this](CellPaint &cell) { paintHeaderCell(cell); };
    handlers.paintFooter = [this](CellPaint &cell) {
        // For footers cell.row is passed on as the group row whose totals a formula column needs.
        cell.text = CalculateFooterValue(cell.column, cell.row, cell.text);
        cell.alignment = Qt::AlignRight | Qt::AlignVCenter;
    };
    gridHandlers.paintGroup = [this](CellPaint &cell) { paintGroupCell(cell); };
    gridHandlers.paintGroupFooter = [this](CellPaint &cell) {
        cell.text = translatedTexts().GetStringByNameDef(QStringLiteral("LAB.0349"), QStringLiteral("TOTALI"))
            + QStringLiteral(" - ") + GetGroupCaption(cell.row);
    };
    // After a change the same record number may stand for other values, and styles found for the
    // old ones would still be painted.
    const auto forget = [this] { m_styles.forgetRecord(); };
    connect(&data(), &toolkit::GridData::recordChanged, this, forget);
    connect(&data(), &toolkit::GridData::rowsChanged, this, forget);
}

void tSchedaDbGrid::paintDataCell(CellPaint &cell) const
{
    const int record = data().row(cell.row).record;
    const tColumnInfo *info = columnInfo(cell.column);
    CellLook look = lookOf(record, cell.column);
    const DisplayPalette &palette = DisplayPalette::current();
    if (m_settings.rowColours) {
        // The key decides and not the row, so a record keeps its colour when it is sorted
        // elsewhere; two neighbours may then have the same one.
        const bool isOdd = m_shown->keyOf(record) % 2;
        look.background =
            UI_MixColors(look.background, isOdd ? m_settings.rowColours->second : m_settings.rowColours->first, Tint);
    }
    // Each mix works on the result of the one before, so the order matters: the mark takes 70
    // percent, then selection or hover goes over it, and the highlight of the focused row comes
    // last.
    if (isMarked(record))
        look.background = UI_MixColors(look.background, MarkedRow, 70);
    if (cell.selected)
        look.background = UI_MixColors(look.background, palette.selection, cell.focused ? 60 : Tint);
    else if (cell.hot)
        look.background = UI_MixColors(look.background, palette.selection, 10);
    if (m_settings.highlight && cell.row == focusedRow())
        look.background = UI_MixColors(look.background, FocusTint, Tint);

    cell.background = look.background.toQColor();
    cell.textColour = look.font.colour.toQColor();
    // The colour is made equal on both sides, so the comparison sees only the other properties. An
    // otherwise plain look leaves cell.font as the view set it.
    if (look.font != DisplayFont{.colour = look.font.colour})
        cell.font = fontOf(look.font);
    if (!info)
        return;

    const QString type = DBGridGetObject(record, cell.column);
    const bool isNumber = UI_IsNumericType(type);
    if (isNumber) {
        cell.alignment = Qt::AlignRight | Qt::AlignVCenter;
        // Zeros are shown as empty cells; only the text is cleared, not the value.
        if (numberIn(record, cell.column) == 0)
            cell.text.clear();
    }
    // In a column whose fDpy is R, a value equal to the one above is left out and its cell toned:
    // half white if the column has an object type, 30 percent grey if not. It returns before
    // pictures are drawn, so those are not repeated either.
    if (info->fDpy == QLatin1String("R") && isRepeated(cell.row, cell.column)) {
        cell.background = UI_MixColors(
            look.background, BgrColour(info->fOgg.isEmpty() ? 0xC0C0C0 : 0xFFFFFF), info->fOgg.isEmpty() ? Tint : 50)
                              .toQColor();
        cell.text.clear();
        return;
    }
    cell.wraps = !m_settings.oneLine;
    // The pair is replaced before the single line feed, so that a Windows line end becomes one
    // space and leaves no carriage return behind.
    if (m_settings.oneLine || (!m_settings.memoRows && UI_IsLongTextType(info->fOgg, info->fLun)))
        cell.text.replace(QLatin1String("\r\n"), QLatin1String(" ")).replace(QLatin1Char('\n'), QLatin1Char(' '));
    if (!isNumber && paintPicture(cell, *info, type))
        cell.done = true;
}

// Compares stored values, not displayed texts. A group row above ends the run, so the first record
// of a group shows its value again.
bool tSchedaDbGrid::isRepeated(int row, int column) const
{
    const toolkit::GridRow above = data().row(row - 1);
    return row > 0 && !above.isGroup
        && DBGridGetFieldValue(above.record, column) == DBGridGetFieldValue(data().row(row).record, column);
}

// Whole cells that are pictures, or an icon before the text.
bool tSchedaDbGrid::paintPicture(CellPaint &cell, const tColumnInfo &info, const QString &type) const
{
    if (type == QLatin1String("V2RADIO")) {
        paintRadioButton(cell);
        return true;
    }
    const bool isPicture = UI_IsJ4Type(type);
    // An icon goes with a text, so a cell that shows none gets no icon.
    const bool hasIcon = !isPicture && info.fOgV && m_settings.cellIcons && !type.isEmpty() && !cell.text.isEmpty();
    if (!isPicture && !hasIcon)
        return false;
    const int record = data().row(cell.row).record;
    const QString value = hasIcon && !info.fOgF.isEmpty() ? SubstituteFieldsValue(info.fOgF, record)
                                                          : DBGridGetFieldValue(record, cell.column).trimmed();
    const auto background = [&cell] { cell.painter->fillRect(cell.rect, cell.background); };
    if (type == QLatin1String("J4BAR") || type == QLatin1String("J4PIE")) {
        background();
        if (value.isEmpty())
            return true;
        const QSize size = cell.rect.size() - QSize(1, 1); // the grid's lines stay
        // The image covers the cell's mixed background, so the highlight of the focused row has to
        // be drawn into the chart itself.
        const int tint = m_settings.highlight && cell.row == focusedRow() ? Tint : 0;
        cell.painter->drawImage(cell.rect.topLeft(),
            type == QLatin1String("J4BAR") ? UI_CreateChartBitmap(value, size, FocusTint, tint)
                                           : UI_CreatePieBitmap(value, size, FocusTint, tint));
        return true;
    }

    const QImage image = isPicture
        ? m_shown->picture(type, value)
        : TUIGetImage::shared().GetImage(type.left(2), type.mid(2), value, ImgIcon); // from files beside the program
    if (image.isNull()) {
        if (isPicture)
            background(); // never the code itself
        // A picture cell without an image counts as done and stays empty. An icon cell returns
        // false with nothing drawn yet, so its text is painted in the usual way.
        return isPicture;
    }
    background();
    // Images are made smaller to fit but never larger, and keep their proportions: 32 by 32 in a
    // cell 20 high becomes 18 by 18. The max avoids a division by zero.
    const int height = std::min(image.height(), cell.rect.height() - 2);
    const QSize size(image.width() * height / std::max(1, image.height()), height);
    QRect place(QPoint(), size);
    // Centred both ways first; an icon then moves to the left edge and keeps its vertical place.
    place.moveCenter(cell.rect.center());
    if (!isPicture)
        place.moveLeft(cell.rect.left() + 2);
    cell.painter->drawImage(place, image);
    if (isPicture)
        return true;
    // The text is drawn on a copy that begins at the icon's right edge, as the view draws nothing
    // more once the cell is done.
    CellPaint text = cell;
    text.rect.setLeft(place.right());
    look().drawText(text);
    return true;
}

void tSchedaDbGrid::paintRadioButton(const CellPaint &cell) const
{
    cell.painter->fillRect(cell.rect, cell.background);
    QStyleOption button;
    const QSize size(style()->pixelMetric(QStyle::PM_ExclusiveIndicatorWidth, nullptr, this),
        style()->pixelMetric(QStyle::PM_ExclusiveIndicatorHeight, nullptr, this));
    button.rect = QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, size, cell.rect);
    button.palette = palette();
    // Only the text 1 shows the button as set; an empty cell or another text shows it as not set.
    button.state = QStyle::State_Enabled
        | (cell.text.trimmed() == QLatin1String("1") ? QStyle::State_On : QStyle::State_Off)
        | (cell.hot ? QStyle::State_MouseOver : QStyle::State_None);
    style()->drawPrimitive(QStyle::PE_IndicatorRadioButton, &button, cell.painter, this);
}

int tSchedaDbGrid::heightOfCell(int record, int column) const
{
    const int usual = defaultRowHeight();
    if (m_shown->HasRowHeights) {
        const tRowInfo *row = m_shown->rowInfo(record);
        // If the document brings row heights, its texts are not measured. A height of 0 is taken
        // as given, while a negative one or a missing row means the usual height.
        return row && row->fHeight >= 0 ? row->fHeight : usual;
    }
    const tColumnInfo *info = columnInfo(column);
    // These cells stay on one line or show a picture, so measuring their text would make rows
    // higher for nothing.
    if (m_settings.oneLine || !info || UI_IsJ4Type(info->fOgg) || UI_IsNumericType(info->fOgg)
        || (UI_IsLongTextType(info->fOgg, info->fLun) && !m_settings.memoRows))
        return usual;
    const QString text = data().displayText(record, column);
    // Leaves out the margin on both sides, as showLongText does.
    const int width = columns()[column].width - 2 * toolkit::BandedLook::TextMargin;
    if (text.isEmpty() || (!text.contains(QLatin1Char('\n')) && fontMetrics().horizontalAdvance(text) <= width))
        return usual;
    const QRect needed = fontMetrics().boundingRect(QRect(0, 0, width, 0), Qt::TextWordWrap, text);
    // Four pixels are added to the wrapped text, and the row never gets lower than usual: with a
    // usual height of 20, a text of 45 needs 49 and one of 12 still gets 20.
    return std::max(usual, needed.height() + 4);
}
