#pragma once

#include "cell_editor.h"

namespace toolkit {

// A box that a click or the space bar ticks. Null and anything unknown show it empty.
class CheckBoxCellEditor : public CellEditor
{
    Q_OBJECT

public:
    using CellEditor::CellEditor;

    void setValues(const QVariant &checked, const QVariant &unchecked);

    void paint(const CellPaint &cell, const BandedLook &look, const QVariant &value) const override;
    QVariant toggled(const QVariant &value) const override;
    bool takesClick(const QRect &cell, const QPoint &point) const override;

private:
    bool isChecked(const QVariant &value) const { return value.toString() == m_checked.toString(); }

    QVariant m_checked = QStringLiteral("1");
    QVariant m_unchecked = QStringLiteral(" ");
};

// A picture that only the program sets: the bytes of any picture format, in the middle of the cell, as large as
// its proportions allow.
class ImageCellEditor : public CellEditor
{
    Q_OBJECT

public:
    using CellEditor::CellEditor;

    void paint(const CellPaint &cell, const BandedLook &look, const QVariant &value) const override;
};

} // namespace toolkit
