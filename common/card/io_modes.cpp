/*
 * Answers questions about a column's input code, from the code alone up to the cell, the value
 * type and the pressed key.
 */
#include "io_modes.h"

#include "object_types.h"
#include "row_info.h"
#include "setup_column_info.h"

#include <QStringList>
#include <atomic>

namespace {

// Atomic, so that one thread can set the switch while another reads it.
std::atomic_bool editOnKey = false;

}

bool UI_IsVisibleIO(const QString &io)
{
    return io != u"H" && io != u"G" && io != u"N" && io != u"M";
}

bool UI_IsInputIO(const QString &io)
{
    // An empty code is no input, although UI_IsVisibleIO counts it as visible.
    return !io.isEmpty() && io != u" " && io != u"O" && io != u"H" && io != u"G" && io != u"M";
}

bool UI_IsCellEditable(const tRowInfo *row, int column, const QString &io)
{
    // The row can only lock: a read-only text that starts with "1" closes the cell, but no text
    // opens one whose code is not for input.
    return UI_IsInputIO(io) && !(row && column >= 0 && row->GetReadOnly(column).startsWith(u'1'));
}

bool UI_IsComboIO(QString &io, const QString &type, const tSetupColumnInfo *field)
{
    // The caller's code is changed before the type is looked at, so "D" becomes "C" even for a
    // numeric type, which then gives false.
    if (io == u"D")
        io = QStringLiteral("C");
    if (UI_IsNumericType(type))
        return false;
    return io == u"C" || (io == u"E" && field && !field->comboFunction().isEmpty());
}

bool UI_IsEditStartKey(const QString &io, int key)
{
    if (!editOnKey || io != u"E")
        return false;
    const bool isModifier = (key >= 16 && key <= 18) || key == 160 || key == 161;
    const bool isNavigation = key >= 33 && key <= 40;
    const bool isFunctionKey = key >= 113 && key <= 134;
    return !isModifier && !isNavigation && !isFunctionKey && key != 9 && key != 13 && key != 27;
}

void setEditOnKey(bool on)
{
    editOnKey = on;
}
