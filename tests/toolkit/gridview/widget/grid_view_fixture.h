/*
 * Gives every test a fresh table of six records in memory and a grid over it, with helpers that
 * send keys and clicks as Qt events and read back what a column shows. Keys go to the widget that
 * has the focus, so a test calls show() before it presses any; mouse events go straight to the
 * viewport, in its coordinates.
 */
#pragma once

#include "toolkit/core/format_settings.h"
#include "toolkit/editors/drop_down_list.h"
#include "toolkit/editors/shown_cell_editors.h"
#include "toolkit/editors/text_cell_editors.h"
#include "toolkit/gridview/grid_view.h"

#include <QTest>
#include <gtest/gtest.h>

// Orders of a small company in a grid that can do everything, driven like a user would.
class GridViewTest : public testing::Test
{
protected:
    // Each value is both a field index of the table and a column of the grid, so the order must
    // match the field list and the captions in the constructor.
    enum Column { Id, City, Customer, Day, Pieces, Amount, Paid, Notes };

    GridViewTest()
    {
        using namespace toolkit;
        // Expected texts such as 31/12/2023 depend on these settings, so each test starts from
        // default ones.
        FormatSettings::setCurrent({});
        table.create(
            {{"_ID", FieldType::AutoIncrement}, {"_CITY"}, {"_CUSTOMER"}, {"_DAY", FieldType::Date},
                {"_PIECES", FieldType::Float}, {"_AMOUNT", FieldType::Float}, {"_PAID"}, {"_NOTES", FieldType::Memo}},
            LocalTable::Storage::Memory);
        const char *captions[] = {"Id", "City", "Customer", "Day", "Pieces", "Amount", "Paid", "Notes"};
        // The captions are read by field index, so there must be at least as many of them as
        // fields.
        for (int i = 0; i < table.fieldCount(); ++i)
            table.field(i).display.label = QString::fromLatin1(captions[i]);
        table.field(Amount).display.format = QStringLiteral("#,##0.00");

        // Cities and one day repeat, and one day is empty, so that grouping, sorting and value
        // lists meet duplicates and a gap.
        add("Roma", "Bianchi", {2024, 3, 15}, 5, 1250.5, "1");
        add("Milano", "Rossi", {2023, 12, 31}, 3, 80, " ");
        add("Roma", "Verdi", {2024, 1, 1}, 1, 19.9, " ");
        add("Napoli", "Esposito", {}, 4, 12000, "1");
        add("Milano", "Colombo", {2024, 3, 15}, 2, 310.75, "1");
        add("Torino", "Ferrero", {2024, 2, 29}, 12, 47.2, " ");
        // Adding leaves the table away from its first record; the tests count on starting at row
        // 0.
        table.first();

        grid = new GridView(&window);
        grid->data().setTable(&table);
        grid->createColumns();
        grid->columns().change(Id).visible = false;
        grid->setEditor(Day, std::make_unique<DateCellEditor>());
        grid->setEditor(Amount, std::make_unique<NumberCellEditor>(2));
        grid->setEditor(Paid, std::make_unique<CheckBoxCellEditor>());
        grid->changeOptions().indicatorWidth = 18;
        for (int column = 0; column < grid->columns().count(); ++column)
            grid->columns().change(column).filterable = true;
        window.resize(760, 300);
        grid->resize(window.size());
    }

    void add(const QString &city, const QString &customer, QDate day, double pieces, double amount, const QString &paid)
    {
        table.insert();
        table.field(City).setValue(city);
        table.field(Customer).setValue(customer);
        table.field(Day).setValue(day);
        table.field(Pieces).setValue(pieces);
        table.field(Amount).setValue(amount);
        table.field(Paid).setValue(paid);
        table.post();
    }

    void show()
    {
        window.show();
        window.activateWindow();
        // A failure here ends show() but not the test that called it.
        ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
        grid->setFocus();
    }

    // The focus is looked up for each key, as the key before may have opened an editor that took
    // it. With no focus the key is dropped.
    void press(int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier)
    {
        if (QWidget *focus = QApplication::focusWidget())
            QTest::keyClick(focus, Qt::Key(key), modifiers);
    }
    // Letter by letter, as the first one may open a cell that takes the others.
    void type(const QString &text)
    {
        for (QChar c : text) {
            // Qt's key codes for ASCII letters are those of the capitals: "r" is sent as 0x52,
            // Qt::Key_R, with "r" as its text. Characters from 128 up have key 0 and count by
            // their text alone.
            const int key = c.unicode() < 128 ? c.toUpper().unicode() : 0;
            QKeyEvent press(QEvent::KeyPress, key, Qt::NoModifier, c);
            if (QWidget *focus = QApplication::focusWidget())
                QApplication::sendEvent(focus, &press);
        }
    }
    void click(int row, int column, Qt::KeyboardModifiers modifiers = Qt::NoModifier)
    {
        clickAt(grid->cellRect(row, column).center(), modifiers);
    }
    void clickHeader(int column, Qt::KeyboardModifiers modifiers = Qt::NoModifier)
    {
        clickAt(grid->headerRect(column).center(), modifiers);
    }
    void clickAt(const QPoint &point, Qt::KeyboardModifiers modifiers = Qt::NoModifier)
    {
        QTest::mousePress(grid->viewport(), Qt::LeftButton, modifiers, point);
        if (grid) // the press may have been its end
            QTest::mouseRelease(grid->viewport(), Qt::LeftButton, modifiers, point);
    }

    // A column as the user reads it from top to bottom.
    QString shown(int column) const
    {
        QStringList texts;
        for (int row = 0; row < grid->data().rowCount(); ++row) {
            const toolkit::GridRow shownRow = grid->data().row(row);
            const QString text = grid->data().displayText(shownRow.record, column);
            // A group row shows the text of its record in brackets: "[Milano] Milano Milano" is an
            // open group with two records.
            texts.append(shownRow.isGroup ? QLatin1Char('[') + text + QLatin1Char(']') : text);
        }
        return texts.join(QLatin1Char(' '));
    }

    // Members are destroyed from last to first: the window takes its child grid with it while the
    // table the grid reads still exists.
    toolkit::LocalTable table;
    QWidget window;
    QPointer<toolkit::GridView> grid;
};
