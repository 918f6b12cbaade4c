/*
 * Adapts line edits and memos to the interface of a cell editor. Each class creates its widget,
 * hands it to watch, and connects the signals of user input to markEdited, so that setting the
 * text from the program does not mark a cell as edited. While a cell is edited, keepsKey decides
 * which keys stay in the widget and which are left to the surroundings. The combo, date, number
 * and popup memo editors only configure or extend the one-line editor.
 */
#include "text_cell_editors.h"

#include "calendar_popup.h"
#include "toolkit/core/format_settings.h"

#include <QKeyEvent>
#include <QTextBlock>

namespace toolkit {
namespace {

// What QLineEdit itself leaves free, and the frame of the focused cell, stand before the text as well.
constexpr int Indent = BandedLook::TextMargin - 3;
constexpr int CalendarButtonWidth = 12;
constexpr QSize MemoPopupSize(320, 140);

} // namespace

// One line

TextCellEditor::TextCellEditor(QObject *parent)
    : CellEditor(parent)
    , m_edit(new DropDownEdit)
{
    m_edit->setBorder(DropDownEdit::NoBorder);
    m_edit->setIndent(Indent);
    watch(m_edit);
    // A choice from the popup has its own signal and must mark the cell just as typing does.
    connect(m_edit, &DropDownEdit::typed, this, &TextCellEditor::markEdited);
    connect(m_edit, &DropDownEdit::valueChosen, this, &TextCellEditor::markEdited);
}

TextCellEditor::~TextCellEditor()
{
    end(m_edit);
}

QWidget *TextCellEditor::widget()
{
    return m_edit;
}

QString TextCellEditor::text() const
{
    return m_edit->text();
}

void TextCellEditor::setText(const QString &text)
{
    m_edit->setText(text);
}

void TextCellEditor::selectAll()
{
    m_edit->selectAll();
}

void TextCellEditor::dressAs(const CellPaint &cell)
{
    m_edit->setFont(cell.font);
    // Only the horizontal part follows the cell; a single line is always centred vertically.
    m_edit->setAlignment((cell.alignment & Qt::AlignHorizontal_Mask) | Qt::AlignVCenter);
}

bool TextCellEditor::isPopupOpen() const
{
    return m_edit->isPopupOpen();
}

bool TextCellEditor::eventFilter(QObject *watched, QEvent *event)
{
    // While the popup is open, the base class does not see the events of the edit, so that keys
    // such as the arrows reach the edit and its popup.
    return !(watched == m_edit && isPopupOpen()) && CellEditor::eventFilter(watched, event);
}

bool TextCellEditor::keepsKey(const QKeyEvent &key) const
{
    // An empty text does not count as wholly selected, yet arrows leave it too, since its caret
    // stands at both ends at once.
    const bool wholeText = !m_edit->text().isEmpty() && m_edit->selectedText() == m_edit->text();
    const bool freeCaret = !m_edit->hasSelectedText() && key.modifiers() == Qt::NoModifier;
    switch (key.key()) {
    case Qt::Key_Left:
        // Arrows go on to the next cell at the ends of the text, and from one that was only entered.
        return !(wholeText && !isModified()) && !(freeCaret && m_edit->cursorPosition() == 0);
    case Qt::Key_Right:
        return !(wholeText && !isModified()) && !(freeCaret && m_edit->cursorPosition() == m_edit->text().size());
    case Qt::Key_Home:
    case Qt::Key_End:
        return !(key.modifiers() & Qt::ControlModifier);
    case Qt::Key_Up:
    case Qt::Key_Down:
        return key.modifiers() & Qt::AltModifier; // opens the list
    default:
        return false;
    }
}

ComboCellEditor::ComboCellEditor(QObject *parent)
    : TextCellEditor(parent)
{
    edit().setButton(0, true);
}

DateCellEditor::DateCellEditor(QObject *parent)
    : TextCellEditor(parent)
{
    edit().setButton(0, true, QIcon(), CalendarButtonWidth);
    CalendarPopup::attachTo(edit());
}

NumberCellEditor::NumberCellEditor(int decimals, QObject *parent)
    : TextCellEditor(parent)
{
    const FormatSettings settings = FormatSettings::current();
    // A null separator must become an empty string, or the pattern would contain a null character.
    const QString thousands = settings.thousandsSeparator.isNull() ? QString() : QString(settings.thousandsSeparator);
    // Each part may be empty, so that unfinished input fits as well. With comma, point and 2
    // decimals, "", "-", "12." and "-1,234.56" fit, but "1.234" does not. The places of the
    // thousands separators are not checked. Escaping matters since a point would otherwise stand
    // for any character after the digits. The settings are read once, when the editor is created.
    QString pattern = QStringLiteral("[-+]?[\\d%1]*").arg(QRegularExpression::escape(thousands));
    if (decimals > 0) {
        pattern += QStringLiteral("(%1\\d{0,%2})?")
                       .arg(QRegularExpression::escape(QString(settings.decimalSeparator)))
                       .arg(decimals);
    }
    edit().typing().setPattern(pattern);
}

// Long texts

PopupMemoCellEditor::PopupMemoCellEditor(QObject *parent)
    : TextCellEditor(parent)
    , m_memo(*new MemoEdit)
{
    // The popup takes its size from the hint or this minimum, whichever is larger, as far as the
    // screen has room.
    m_memo.setMinimumSize(MemoPopupSize);
    edit().setPopupWidget(&m_memo, DropDownEdit::GoesToPopup);
    edit().setButton(0, true);
    watch(&m_memo);
    // The memo is filled afresh at each opening, since the text of the edit may have changed in
    // between. This does not emit typed, so opening alone marks nothing.
    connect(&edit(), &DropDownEdit::popupOpening, &m_memo, [this] {
        m_memo.setPlainText(edit().text());
        m_memo.selectAll();
    });
    // Each change goes back at once, so the edit holds the current value even while the popup is
    // open, and text needs no case for the memo. The text is set before markEdited, so that
    // whoever reacts to the mark finds it.
    connect(&m_memo, &MemoEdit::typed, this, [this] {
        edit().setText(m_memo.toPlainText());
        markEdited();
    });
}

void PopupMemoCellEditor::setTypingLimit(int characters)
{
    // The same value can be typed in the cell and in the box, so both need the limit.
    TextCellEditor::setTypingLimit(characters);
    m_memo.setTypingLimit(characters);
}

void PopupMemoCellEditor::openPopup()
{
    edit().openPopup();
}

MemoCellEditor::MemoCellEditor(QObject *parent)
    : CellEditor(parent)
    , m_memo(new MemoEdit)
{
    watch(m_memo);
    connect(m_memo, &MemoEdit::typed, this, &MemoCellEditor::markEdited);
}

MemoCellEditor::~MemoCellEditor()
{
    end(m_memo);
}

QWidget *MemoCellEditor::widget()
{
    return m_memo;
}

QString MemoCellEditor::text() const
{
    return m_memo->toPlainText();
}

void MemoCellEditor::setText(const QString &text)
{
    m_memo->setPlainText(text);
}

void MemoCellEditor::selectAll()
{
    m_memo->selectAll();
}

void MemoCellEditor::dressAs(const CellPaint &cell)
{
    m_memo->setFont(cell.font);
}

bool MemoCellEditor::keepsKey(const QKeyEvent &key) const
{
    // Up and Down stay while there is a block in that direction. With three blocks, Up leaves from
    // block 0 and Down from block 2; with a single one both leave at once.
    const QTextCursor caret = m_memo->textCursor();
    switch (key.key()) {
    case Qt::Key_Left:
    case Qt::Key_Right:
    case Qt::Key_Home:
    case Qt::Key_End:
        return true;
    case Qt::Key_Up:
        return caret.blockNumber() > 0;
    case Qt::Key_Down:
        return caret.blockNumber() < m_memo->blockCount() - 1;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        // Enter alone goes on as in every other cell.
        return key.modifiers() & (Qt::ControlModifier | Qt::ShiftModifier);
    default:
        return false;
    }
}

} // namespace toolkit
