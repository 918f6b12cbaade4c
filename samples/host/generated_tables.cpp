/*
 * Builds two large tables as XML text in the same form as the documents kept in files. Their
 * values are computed from row and column numbers, so each call gives the same table again. The
 * columns and the bar-separated values of a row are written by separate code and have to agree in
 * number and order.
 */
#include "generated_tables.h"

#include <QDate>

namespace {

constexpr int LedgerRows = 100'000;
// This includes the column with the department's name, which leaves 199 for the weeks.
constexpr int PlanColumns = 200;
constexpr int PlanRows = 60;

QString document(const QString &title, const QString &function, const QString &columns, const QString &rows)
{
    // One call of arg fills all four places in a single pass, so a percent sign within the rows is
    // not taken for another place.
    return QStringLiteral("<?xml version=\"1.0\" encoding=\"UTF-8\"?><UiKorvo Testo=\"%1\"><Service Titolo1=\"%1\" "
                          "Titolo2=\"\" Funzione=\"F(EXB;%2)\" DSep=\",\" TSep=\".\"/><Griglia>%3</Griglia><Righe>%4"
                          "</Righe></UiKorvo>")
        .arg(title, function, columns, rows);
}

QString ledger()
{
    static const char *const causes[] = {
        "Fattura di vendita", "Incasso", "Nota di credito", "Fattura di acquisto", "Pagamento", "Spese bancarie"};
    const QString columns = QStringLiteral("<Colonna Cod=\"NUM\" Txt=\"Numero\" Lun=\"10;0\" IO=\"O\" Ogg=\"NR\"/>"
                                           "<Colonna Cod=\"DAT\" Txt=\"Data\" Lun=\"8\" IO=\"O\" Ogg=\"D8*YYMD\"/>"
                                           "<Colonna Cod=\"CAU\" Txt=\"Causale\" Lun=\"35\" IO=\"O\" Ogg=\"\"/>"
                                           "<Colonna Cod=\"CLI\" Txt=\"Cliente\" Lun=\"15\" IO=\"O\" Ogg=\"CNCLI\"/>"
                                           "<Colonna Cod=\"DAR\" Txt=\"Dare\" Lun=\"15;2\" IO=\"O\" Ogg=\"NR\"/>"
                                           "<Colonna Cod=\"AVE\" Txt=\"Avere\" Lun=\"15;2\" IO=\"O\" Ogg=\"NR\"/>");
    QString rows;
    // Room for 9 million characters at once spares the string from growing again and again in the
    // loop.
    rows.reserve(LedgerRows * 90);
    for (int i = 0; i < LedgerRows; ++i) {
        // Amounts are in cents, from 100 to 900,099. Row index 1 gives 7919 + 100 = 8019, written
        // "80,19". The largest product, 99,999 * 7919, is about 792 million and still fits an int.
        const int amount = (i * 7919) % 900'000 + 100;
        const QString value = QStringLiteral("%1,%2").arg(amount / 100).arg(amount % 100, 2, 10, QLatin1Char('0'));
        // Causes 0 and 4 go to the Dare column and the others to Avere; the column not used stays
        // empty.
        const bool debit = i % 6 == 0 || i % 6 == 4;
        // The first row is "1|20140101|Fattura di vendita|000001|1,00|". With 180 entries a day
        // the last one falls on 10 July 2015, and the customer codes repeat after 48 rows.
        rows += QStringLiteral("<Riga Fld=\"%1|%2|%3|%4|%5|%6\"/>")
                    .arg(i + 1)
                    .arg(QDate(2014, 1, 1).addDays(i / 180).toString(QStringLiteral("yyyyMMdd")),
                        QLatin1String(causes[i % 6]))
                    .arg(i % 48 + 1, 6, 10, QLatin1Char('0'))
                    .arg(debit ? value : QString(), debit ? QString() : value);
    }
    return document(QStringLiteral("Prima nota"), QStringLiteral("DEMO_09;RIG"), columns, rows);
}

QString plan()
{
    QString columns = QStringLiteral("<Colonna Cod=\"REP\" Txt=\"Reparto\" Lun=\"20\" IO=\"O\" Ogg=\"\"/>");
    for (int c = 1; c < PlanColumns; ++c) {
        // Weeks count from 1 to 52 and then start again in the next year: column 52 is "Sett.
        // 52|2015" and column 53 "Sett. 1|2016".
        columns += QStringLiteral("<Colonna Cod=\"S%1\" Txt=\"Sett. %2|%3\" Lun=\"8;1\" IO=\"O\" Ogg=\"NR\"/>")
                       .arg(c)
                       .arg((c - 1) % 52 + 1)
                       .arg(2015 + (c - 1) / 52);
    }
    QString rows;
    for (int r = 0; r < PlanRows; ++r) {
        QString values = QStringLiteral("Reparto %1").arg(r + 1, 2, 10, QLatin1Char('0'));
        // Starting at 1, like the loop over the columns, gives every row 200 values with the name.
        // Row 1, column 12 holds (31 + 204) % 400 and 12 % 10, thus "235,2".
        for (int c = 1; c < PlanColumns; ++c)
            values += QStringLiteral("|%1,%2").arg((r * 31 + c * 17) % 400).arg(c % 10);
        rows += QStringLiteral("<Riga Fld=\"%1\"/>").arg(values);
    }
    return document(QStringLiteral("Piano di produzione"), QStringLiteral("DEMO_09;COL"), columns, rows);
}

} // namespace

QString generatedTable(const QString &name)
{
    if (name == QLatin1String("DEMO_09.RIG"))
        return ledger();
    return name == QLatin1String("DEMO_09.COL") ? plan() : QString();
}
