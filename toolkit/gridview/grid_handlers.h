#pragma once

#include "toolkit/banded/banded_handlers.h"

#include <functional>

namespace toolkit {

class CellEditor;

// What a user has put into a cell, on its way into the record.
struct CellInput
{
    QString text; // may be changed
    bool valid = true; // false keeps the cell open
    QString message; // shown at a cell that is not valid
};

// What the program around a grid takes part in, beside the handlers of every banded view and the events of the data.
// They may throw, SilentAbort for instance, or destroy the grid.
struct GridHandlers
{
    // Editing a cell, in this order. "editing" also comes before a box is ticked, "edited" after it.
    std::function<void(int column, bool &allow)> editing;
    std::function<void(int column, CellEditor &)> openEditor;
    std::function<void(int column, CellEditor &, QString &text)> openText;
    // Keys by Windows code: another code stands for another key, 0 for none.
    std::function<void(int column, CellEditor &, int &key, Qt::KeyboardModifiers)> editorKeyDown;
    std::function<void(int column, CellEditor &)> edited;
    std::function<void(int column, CellInput &)> validate;

    // The height that a cell needs. A row takes that of its highest one.
    std::function<void(int record, int column, int &height)> cellHeight;
    // The whole row of a group, with the totals that stand in it. The column is the one that it is grouped by.
    std::function<void(CellPaint &)> paintGroup;
    // The strip behind the totals below a group; row is the group's own one, or -1 when that is not shown.
    std::function<void(CellPaint &)> paintGroupFooter;

    std::function<void()> selectionChanged;
    std::function<void()> entered;
    std::function<void()> left;
};

} // namespace toolkit
