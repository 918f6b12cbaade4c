/*
 * Shows one host object as text with an icon and turns mouse actions into events of its section.
 * ElaboraXml and ReloadProcedure read the settings first and then the object, because the object's
 * icon and style build on the settings. Settings become a font in applyStyle, and painting derives
 * the rest from the present size of the widget. Clicks, double clicks and drops go through
 * ProcessEvent to the section; the card gets the mouse position, the popup and the object's
 * function.
 */
#include "label.h"

#include "common/card/init_datas.h"
#include "common/card/object_types.h"
#include "common/card/setup_reader.h"
#include "common/images/coded_icon.h"
#include "common/log/guarded.h"
#include "common/paint/gradients.h"
#include "common/text/dates_and_times.h"
#include "common/text/translated_texts.h"
#include "common/xml/xml_attributes.h"
#include "toolkit/menu/menu_popup.h"

#include <QApplication>
#include <QClipboard>
#include <QDrag>
#include <QDragEnterEvent>
#include <QMimeData>
#include <QPainter>
#include <QPointer>
#include <algorithm>

namespace {

constexpr int DragDistance = 3;
constexpr int IconGap = 10;
const QColor Border(0xc0, 0xc0, 0xc0);

std::optional<BgrColour> colour(const QString &text)
{
    return UI_StrToColor(text);
}

// Words other than RIGHT and CENTER, an empty one included, mean left.
std::optional<Qt::Alignment> alignment(const QString &text)
{
    const QString word = text.toUpper();
    return word == QLatin1String("RIGHT") ? Qt::AlignRight
        : word == QLatin1String("CENTER") ? Qt::AlignHCenter
                                          : Qt::AlignLeft;
}

// The table of attribute names and the fields they fill is built at the first call and shared by
// all labels.
const SetupReader<LabelSettings> &setupReader()
{
    static const SetupReader<LabelSettings> reader =
        SetupReader<LabelSettings>()
            .yesOnly("Attiva", &LabelSettings::active)
            .value<bool>("Selected", &LabelSettings::selected,
                [](const QString &text) { return text == QLatin1String("Yes") || text == QLatin1String("1"); })
            .yesOnly("WordWrap", &LabelSettings::wordWrap)
            .yesOnly("Flat", &LabelSettings::flat)
            .text("FontName", &LabelSettings::fontName)
            .value<BgrColour>("FontColor", &LabelSettings::fontColour, colour)
            .value<BgrColour>("BackColor", &LabelSettings::backColour, colour)
            .yesOnly("FontBold", &LabelSettings::bold)
            .yesOnly("FontULine", &LabelSettings::underline)
            .yesOnly("FontItalic", &LabelSettings::italic)
            .text("Style", &LabelSettings::style)
            .number("FontSize", &LabelSettings::fontSize)
            .value<Qt::Alignment>("Align", &LabelSettings::align, alignment)
            .yesOnly("Drag", &LabelSettings::drag)
            .text("Icon", &LabelSettings::icon);
    return reader;
}

// Built anew for each call, so it uses what globalStylesNode() returns at that moment.
tDisplayAttributes knownStyles()
{
    tDisplayAttributes styles;
    styles.AddDefaultStyles();
    styles.LoadFromXmlNode(globalStylesNode());
    return styles;
}

} // namespace

tSchedaLabel::tSchedaLabel(QWidget *parent)
    : QWidget(parent)
{
}

void tSchedaLabel::ElaboraXml(const ComponentPlace &place, const tSchedaDomDocument &Xml, const XmlNode &SetupNode)
{
    guarded("tSchedaLabel.CreateFromXml", QStringLiteral("Generico"), place.windowCode, [&] {
        m_place = place;
        readSetup(SetupNode);
        readObject(Xml.root(), true);
    });
}

// A reload ignores the object's own "Style". With KeepSetup the present settings stay, including a
// style that the object brought when the label was created.
void tSchedaLabel::ReloadProcedure(const tSchedaDomDocument &Xml, const XmlNode &SetupNode)
{
    guarded("tSchedaLabel.LabelReloadProcedure", QStringLiteral("Generico"), m_place.windowCode, [&] {
        if (!KeepSetup)
            readSetup(SetupNode);
        readObject(Xml.root(), false);
    });
}

void tSchedaLabel::readSetup(const XmlNode &setup)
{
    // Starts from the defaults, so nothing of an earlier setup is carried over.
    LabelSettings settings;
    setupReader().read(settings, setup, Callbacks.section.GetAttributeWithFormula);
    setSettings(settings);
}

// The icon name is merely stored here; the picture is fetched in readObject or handed over by
// setIcon.
void tSchedaLabel::setSettings(const LabelSettings &settings)
{
    m_settings = settings;
    m_settings.wordWrap = settings.wordWrap && settings.fontSize > 0; // a text that fills its place does not wrap
    applyStyle();
}

// A style by its name, or up to four digits: one each for colour, style, background and font.
void tSchedaLabel::applyStyle()
{
    // The font is rebuilt from the settings first, so that no trait of a style applied earlier
    // remains in it.
    m_font = {.name = m_settings.fontName,
        .size = m_settings.fontSize,
        .bold = m_settings.bold,
        .italic = m_settings.italic,
        .underline = m_settings.underline,
        .colour = m_settings.fontColour};
    if (!m_settings.style.isEmpty()) {
        const tDisplayAttributes styles = knownStyles();
        if (styles.GetAttributeByName(m_settings.style)) {
            styles.ApplyStyle(m_settings.style, m_settings.backColour, m_font);
        } else {
            static const char *const kinds[] = {"*COLORE", "*STILE", "*SFONDO", "*FONT"};
            // A copy receives the background, so styles given by digits leave the background of
            // the settings as it is.
            BgrColour unused = m_settings.backColour;
            // The position selects the kind and "0" skips it: "1020" applies "*COLORE1" and
            // "*SFONDO2". The first character that is no digit ends the loop.
            for (qsizetype i = 0; i < std::min<qsizetype>(4, m_settings.style.size()); ++i) {
                const QChar digit = m_settings.style.at(i);
                if (!digit.isDigit())
                    break;
                if (digit != QLatin1Char('0'))
                    styles.ApplyStyle(QLatin1String(kinds[i]) + digit, unused, m_font);
            }
        }
    }
    update();
}

void tSchedaLabel::readObject(const XmlNode &root, bool withStyle)
{
    const XmlNode inner = root.child(QStringLiteral("Oggetto"));
    // The object may be wrapped in an "Oggetto" node or be the root itself.
    const XmlNode object = inner ? inner : root;
    const auto value = [&object](const char *name) { return GetAttributeString(object, QString::fromLatin1(name)); };
    const QString before = m_object.text;
    m_object = {value("Tipo"), value("Parametro"), value("Codice"), value("Testo"), value("Exec")};
    setEnabled(value("Leaf") != QLatin1String("NoSelect"));
    // Without a text the code is shown, as a date if type and parameter say so. Without a code
    // either, the former text stays, so a caption given by setText outlasts such a reload.
    if (m_object.text.isEmpty() && !m_object.code.isEmpty()) {
        const QString kind = m_object.type + m_object.parameter;
        m_object.text = UI_IsDateType(kind) ? UI_ServerDateToDisplay(m_object.code, kind) : m_object.code;
    } else if (m_object.text.isEmpty()) {
        m_object.text = before;
    }
    if (const QString style = withStyle ? value("Style") : QString(); !style.isEmpty()) {
        m_settings.style = style;
        applyStyle();
    }

    // Fetched here, since the provider may ask the host.
    const QPointer<tSchedaLabel> self(this);
    const QImage icon = codedIcon(m_settings.icon);
    // The label may be gone after the call to the host; its members are touched only if it still
    // exists.
    if (self)
        setIcon(icon);
}

void tSchedaLabel::setIcon(const QImage &icon)
{
    m_icon = icon;
    update();
}

// Type, parameter and code stay, so drags and events still name the same object.
void tSchedaLabel::setText(const QString &text)
{
    m_object.text = text;
    update();
}

// Has a visible effect only while the label is active, see paintBackground.
void tSchedaLabel::setLoaded(bool loaded)
{
    m_loaded = loaded;
    update();
}

// Holds until the settings are replaced, for example by a reload that reads the setup again.
void tSchedaLabel::setSelected(bool selected)
{
    m_settings.selected = selected;
    update();
}

// Identifies this label's object; ProcessEvent sends the same list with every event.
QStringList tSchedaLabel::GetDragList() const
{
    return {QStringLiteral("T1=") + m_object.type, QStringLiteral("P1=") + m_object.parameter,
        QStringLiteral("K1=") + m_object.code};
}

// With a fixed size the font is used as it is. Otherwise the height sets the size, and a text that
// is too wide scales it down: a height of 27 with a border gives 20 pixels, and a text 300 wide in
// a width of 200 reduces that to 20 * 200 / 300 = 13.
QFont tSchedaLabel::fittingFont() const
{
    QFont font = m_font.toQFont();
    if (m_settings.fontSize > 0)
        return font;
    int pixels = std::max(1, height() - (m_settings.flat ? 5 : 7));
    font.setPixelSize(pixels);
    const int textWidth = QFontMetrics(font).horizontalAdvance(m_object.text);
    // Being wider than the widget, the text has a width above 0, so the division holds. The lower
    // limit of 1 is needed because setPixelSize does not take 0.
    if (textWidth > width())
        font.setPixelSize(std::max(1, pixels * width() / textWidth));
    return font;
}

int tSchedaLabel::fontHeight() const
{
    // QFontInfo reports the size of the font really used, even where the font was set in points
    // and QFont::pixelSize() would give -1.
    return QFontInfo(fittingFont()).pixelSize();
}

void tSchedaLabel::paintBackground(QPainter &painter) const
{
    if (m_settings.selected || m_settings.active)
        UI_PaintSelectionGradient(painter, rect(),
            {.loaded = m_settings.active && m_loaded, .mouseOver = m_mouseOver, .selected = m_settings.selected});
    else
        painter.fillRect(rect(), m_settings.backColour.toQColor());
    if (!m_settings.flat) {
        painter.setPen(Border);
        // drawRect with a pen one pixel wide reaches one pixel beyond the rectangle; without the
        // reduction the right and bottom lines would fall outside the widget.
        painter.drawRect(rect().adjusted(0, 0, -1, -1));
    }
}

void tSchedaLabel::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    paintBackground(painter);
    painter.setFont(fittingFont());
    painter.setPen(isEnabled() ? m_font.colour.toQColor() : palette().color(QPalette::Disabled, QPalette::WindowText));

    const int margin = m_settings.flat ? 5 : 10;
    QRect room = rect();
    if (m_settings.align == Qt::AlignLeft)
        room.setLeft(margin);
    else if (m_settings.align == Qt::AlignRight)
        room.setRight(width() - margin);
    if (!m_icon.isNull()) {
        // Without a text the gap is dropped too, so that an icon alone stands in the middle unless
        // the label is aligned left.
        const int textWidth =
            m_object.text.isEmpty() ? 0 : painter.fontMetrics().horizontalAdvance(m_object.text) + IconGap;
        const int left = m_settings.align == Qt::AlignLeft ? margin : (width() - m_icon.width() - textWidth) / 2;
        painter.drawImage(left, (height() - m_icon.height()) / 2, m_icon);
        // The text starts after the icon: with a border, margin 10, an icon 16 wide and the gap of
        // 10 put it at 36.
        if (m_settings.align == Qt::AlignLeft)
            room.setLeft(left + m_icon.width() + IconGap);
    }
    painter.drawText(room,
        int(m_settings.align | Qt::AlignVCenter | (m_settings.wordWrap ? Qt::TextWordWrap : Qt::TextSingleLine)),
        m_object.text);
}

// Returns what the section answers; mouseReleaseEvent takes true as handled and then leaves out
// the object's function.
bool tSchedaLabel::ProcessEvent(tSchedaEventType event, const QString &cargo, const QStringList &dragList)
{
    return guarded("tSchedaLabel.ProcessEvent", QStringLiteral("Generico"), m_place.windowCode,
        [&] { return Callbacks.section.ExecuteEvent(event, GetDragList(), cargo, false, dragList); });
}

void tSchedaLabel::mousePressEvent(QMouseEvent *event)
{
    // Starting point for the drag distance in mouseMoveEvent.
    m_pressed = event->position().toPoint();
    // Position and section are passed on before a popup opens, so the card knows them by then.
    Callbacks.card.SetMousePos(event->globalPosition().toPoint());
    Callbacks.card.SetLastFocusedSheet(m_place.section);
    if (event->button() == Qt::RightButton)
        openPopup();
}

void tSchedaLabel::mouseMoveEvent(QMouseEvent *event)
{
    // The distance adds both directions: 2 across and 2 down start a drag, 3 straight across do
    // not.
    const bool far = (event->position().toPoint() - m_pressed).manhattanLength() > DragDistance;
    if (!m_settings.drag || !(event->buttons() & Qt::LeftButton) || !far)
        return;
    auto *drag = new QDrag(this);
    auto *data = new QMimeData;
    // A label that receives the drop does not read this text; its dropEvent asks the section about
    // event->source().
    data->setText(m_object.text);
    drag->setMimeData(data);
    // Runs until the drag is over. The QDrag owns the data, and Qt disposes of the QDrag itself.
    drag->exec();
}

void tSchedaLabel::mouseReleaseEvent(QMouseEvent *event)
{
    // Reads and resets the flag in one step. A double click arrives as press, release, double
    // click, release: the first release sends sevOnClick, the second one ends here.
    const bool endsDoubleClick = std::exchange(m_doubleClicked, false);
    if (endsDoubleClick || event->button() != Qt::LeftButton || !rect().contains(event->position().toPoint()))
        return;
    // The event may lead to the deletion of this label, so self is tested before any member is
    // used again.
    const QPointer<tSchedaLabel> self(this);
    const bool handled = ProcessEvent(sevOnClick);
    if (self && !handled && !m_object.function.trimmed().isEmpty())
        Callbacks.card.ExecuteFunction(m_object.function, {}, m_place.section, {}, {});
}

void tSchedaLabel::mouseDoubleClickEvent(QMouseEvent *event)
{
    if (event->button() != Qt::LeftButton)
        return;
    m_doubleClicked = true; // the release that follows is no further click
    ProcessEvent(sevOnDblClick);
}

void tSchedaLabel::openPopup()
{
    // An object with a type or parameter gets the menu of the card; a plain text just offers to be
    // copied.
    if (!m_object.type.isEmpty() || !m_object.parameter.isEmpty()) {
        Callbacks.card.DoPopUp(m_object, m_place.section, {});
        return;
    }
    const auto menu = std::make_shared<toolkit::MenuItem>();
    const auto copy =
        menu->add(translatedTexts().GetStringByNameDef(QStringLiteral("DLP.0127"), QStringLiteral("Copia")));
    // The text is captured by value, so the menu entry does not depend on the label or on later
    // changes of its text.
    copy->onClick = [text = m_object.text](toolkit::MenuItem &) { QGuiApplication::clipboard()->setText(text); };
    toolkit::MenuPopup::exec(menu, QCursor::pos());
}

void tSchedaLabel::enterEvent(QEnterEvent *)
{
    m_mouseOver = true;
    update();
}

void tSchedaLabel::leaveEvent(QEvent *)
{
    m_mouseOver = false;
    update();
}

void tSchedaLabel::dragEnterEvent(QDragEnterEvent *event)
{
    // source() is null for drags from other programs; those are refused, and so is a drop of the
    // label on itself.
    if (event->source() && event->source() != this)
        event->acceptProposedAction();
}

void tSchedaLabel::dropEvent(QDropEvent *event)
{
    // The variables describe what was dragged, while ProcessEvent adds the label's own list as the
    // target. The drop is accepted whatever the event returns.
    const QStringList variables = Callbacks.section.GetDraggedVariables(event->source());
    ProcessEvent(sevOnDrop, Callbacks.section.GetDroppedString(event->source()), variables);
    event->acceptProposedAction();
}
