#pragma once

#include "cell_editor.h"
#include "drop_down_edit.h"
#include "memo_edit.h"

namespace toolkit {

// A cell of one line. Its edit can be given typing rules, buttons, a list and handlers at any time: a combo cell
// is one with a visible button.
class TextCellEditor : public CellEditor
{
    Q_OBJECT

public:
    explicit TextCellEditor(QObject *parent = nullptr);
    ~TextCellEditor() override;

    DropDownEdit &edit() { return *m_edit; }

    QWidget *widget() override;
    QString text() const override;
    void setText(const QString &text) override;
    void selectAll() override;
    void setTypingLimit(int characters) override { m_edit->typing().setLimit(characters); }
    void dressAs(const CellPaint &cell) override;
    bool isPopupOpen() const override;
    bool keepsKey(const QKeyEvent &key) const override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QPointer<DropDownEdit> m_edit;
};

// A cell with a list of values below its text: a button that lists them, and one that searches.
class ComboCellEditor : public TextCellEditor
{
    Q_OBJECT

public:
    explicit ComboCellEditor(QObject *parent = nullptr);
};

// A date with a calendar, which opens by its button or F4.
class DateCellEditor : public TextCellEditor
{
    Q_OBJECT

public:
    explicit DateCellEditor(QObject *parent = nullptr);
};

// A number that keeps the look of its cell, thousands separators included, while it is edited.
class NumberCellEditor : public TextCellEditor
{
    Q_OBJECT

public:
    explicit NumberCellEditor(int decimals, QObject *parent = nullptr);

    bool editsShownText() const override { return true; }
};

// A long text that is edited in a box below the cell, which opens at once. The cell itself shows it in one line.
class PopupMemoCellEditor : public TextCellEditor
{
    Q_OBJECT

public:
    explicit PopupMemoCellEditor(QObject *parent = nullptr);

    MemoEdit &memo() { return m_memo; }

    void setTypingLimit(int characters) override;
    void openPopup() override;

private:
    MemoEdit &m_memo;
};

// A long text that is edited in its cell.
class MemoCellEditor : public CellEditor
{
    Q_OBJECT

public:
    explicit MemoCellEditor(QObject *parent = nullptr);
    ~MemoCellEditor() override;

    MemoEdit &memo() { return *m_memo; }

    QWidget *widget() override;
    QString text() const override;
    void setText(const QString &text) override;
    void selectAll() override;
    void setTypingLimit(int characters) override { m_memo->setTypingLimit(characters); }
    void dressAs(const CellPaint &cell) override;
    bool keepsKey(const QKeyEvent &key) const override;

private:
    QPointer<MemoEdit> m_memo;
};

} // namespace toolkit
