/*
 * Supplies the sample orders and a fixture that drives a real grid from XML and reads the result
 * back as plain text. A test calls build, acts on the grid, and then compares shown or visible
 * with a short string. Events the grid raises on the way gather in the fixture. The same grid
 * serves a whole test, so a second build loads over what the first has left.
 */
#pragma once

#include "graphic/components/grid/data/column_code.h"
#include "graphic/components/grid/db_grid.h"
#include "tests/support/message_recorder.h"
#include "tests/support/pictures.h"
#include "toolkit/core/format_settings.h"

#include <QRegularExpression>
#include <QTest>
#include <gtest/gtest.h>

// TOT is computed and has no value in the rows, so each row has seven values for eight columns and
// the last goes to X. Order 0004 has neither date nor quantity and 0003 has a negative price, for
// the edge cases. Tests alter this text by replacing pieces of it; a piece that is reworded here
// is no longer found, and the replacement then silently does nothing.
inline const QString orders = QStringLiteral(
    "<UiKorvo><Service DSep=\",\" TSep=\".\"/><Griglia>"
    "<Colonna Cod=\"ORD\" Txt=\"Ordine\" Lun=\"10\" IO=\"O\" Ogg=\"DOORD\" Dpy=\"K\"/>"
    "<Colonna Cod=\"CLI\" Txt=\"Cliente\" Lun=\"15\" IO=\"O\" Ogg=\"CNCLI\"/>"
    "<Colonna Cod=\"DAT\" Txt=\"Data|ordine\" Lun=\"8\" IO=\"O\" Ogg=\"D8*YYMD\"/>"
    "<Colonna Cod=\"STA\" Txt=\"Stato\" Lun=\"10\" IO=\"O\"/>"
    "<Colonna Cod=\"QTA\" Txt=\"Quantità\" Lun=\"9\" IO=\"O\" Ogg=\"NR\"/>"
    "<Colonna Cod=\"PRE\" Txt=\"Prezzo\" Lun=\"12;2\" IO=\"O\" Ogg=\"NR\"/>"
    "<Colonna Cod=\"TOT\" Txt=\"Totale\" Lun=\"12;2\" IO=\"O\" Ogg=\"NR\" Formula=\"[QTA]*[PRE]\"/>"
    "<Colonna Cod=\"X\" Txt=\"X\" Lun=\"10\" IO=\"H\"/></Griglia><Righe>"
    "<Riga Fld=\"0001|ROSSI|20150102|Aperto|2|10,50|h\"/><Riga Fld=\"0002|BIANCHI|20150101|Chiuso|3|1,25|h\"/>"
    "<Riga Fld=\"0003|ROSSI|20141231|Aperto|10|100,00-|h\"/><Riga Fld=\"0004|VERDI||Aperto|0|1234567,89|h\"/>"
    "</Righe></UiKorvo>");

class Matrix : public testing::Test
{
protected:
    // These settings are shared by all tests, so every test starts from the defaults.
    void SetUp() override { toolkit::FormatSettings::setCurrent({}); }

    void build(const QString &setup, const QString &document = orders)
    {
        // Set before the document is loaded, so events raised during loading are recorded too. All
        // events are kept, but only the variables of the latest.
        grid.Callbacks.section.ExecuteEvent = [this](tSchedaEventType event, const QStringList &variables,
                                                  const QString &, bool, const QStringList &) {
            events << event;
            told = variables;
            return false;
        };
        // Reads the flag at each call, so a test can change it after build.
        grid.Callbacks.section.EventAllowed = [this](tSchedaEventType) { return allowed; };
        grid.resize(800, 400);
        grid.ElaboraXml({}, read(document), read("<Setup " + setup + "/>").root());
        grid.show();
    }
    static tSchedaDomDocument read(const QString &text)
    {
        tSchedaDomDocument document;
        document.LoadCustomXml(text, true);
        return document;
    }
    // The texts of a column from top to bottom, heads of groups in brackets.
    QString shown(const char *code) const
    {
        QStringList texts;
        const int column = grid.columnOf(QString::fromLatin1(code));
        // Goes by rows, so sorting, filtering and closed groups show in the result; the record
        // behind each row supplies the text.
        for (int row = 0; row < grid.data().rowCount(); ++row) {
            const toolkit::GridRow at = grid.data().row(row);
            const QString text = grid.data().displayText(at.record, column);
            texts << (at.isGroup ? QString("[" + text + "]") : text);
        }
        return texts.join(" ");
    }
    QString visible() const
    {
        QStringList codes;
        for (const int column : grid.columns().visible())
            codes << codeOfField(grid.columns()[column].tag);
        return codes.join(" ");
    }
    QString told_(const char *name) const
    {
        const QStringList found = told.filter(QRegularExpression("^" + QString::fromLatin1(name) + "="));
        // Cuts at the first equals sign only, so a value may contain others. An absent name gives
        // an empty text.
        return found.value(0).section('=', 1);
    }

    MessageRecorder messages;
    bool allowed = true;
    QList<int> events;
    QStringList told;
    // Declared last and so destroyed first: its callbacks write to the members above, which must
    // still exist then.
    tSchedaDbGrid grid;
};
