/*
 * Translates English texts of the user interface into Italian by a fixed table. Once the
 * translator is installed, Qt calls translate() for a text to be shown; the bytes of the source
 * text are the key, and the entry's value is the answer. The table is filled once and shared by
 * the calls after that.
 */
#include "italian_texts.h"

#include <QHash>

namespace {

// The local static is filled at the first call, which the language makes thread-safe. After that
// the table is const, so lookups from several threads need no lock.
const QHash<QByteArray, QString> &texts()
{
    // A key has to match the source text byte for byte, in UTF-8: case, blanks, "…" and "&" count.
    // So "Cancel" and "&Cancel" have an entry each, and " and " keeps its blanks in the
    // translation. "%1" must stand in the value as well, or the text to be put there has no place.
    // "&" marks the shortcut letter and may move with the word: "Cu&t" becomes "&Taglia".
    static const QHash<QByteArray, QString> known = {
        {"equals", QStringLiteral("è uguale a")},
        {"does not equal", QStringLiteral("è diverso da")},
        {"is less than", QStringLiteral("è minore di")},
        {"is less than or equal to", QStringLiteral("è minore o uguale a")},
        {"is greater than", QStringLiteral("è maggiore di")},
        {"is greater than or equal to", QStringLiteral("è maggiore o uguale a")},
        {"is like", QStringLiteral("è simile a")},
        {"is not like", QStringLiteral("non è simile a")},
        {"is between", QStringLiteral("è compreso tra")},
        {"is not between", QStringLiteral("non è compreso tra")},
        {"is one of", QStringLiteral("è uno di")},
        {"is none of", QStringLiteral("non è nessuno di")},
        {"is yesterday", QStringLiteral("è ieri")},
        {"is today", QStringLiteral("è oggi")},
        {"is tomorrow", QStringLiteral("è domani")},
        {"is in the last 7 days", QStringLiteral("è negli ultimi 7 giorni")},
        {"is last week", QStringLiteral("è nella settimana scorsa")},
        {"is in the last 14 days", QStringLiteral("è negli ultimi 14 giorni")},
        {"is in the last two weeks", QStringLiteral("è nelle ultime due settimane")},
        {"is in the last 30 days", QStringLiteral("è negli ultimi 30 giorni")},
        {"is last month", QStringLiteral("è nel mese scorso")},
        {"is last year", QStringLiteral("è nell'anno scorso")},
        {"is in the past", QStringLiteral("è nel passato")},
        {"is this week", QStringLiteral("è in questa settimana")},
        {"is this month", QStringLiteral("è in questo mese")},
        {"is this year", QStringLiteral("è in quest'anno")},
        {"is in the next 7 days", QStringLiteral("è nei prossimi 7 giorni")},
        {"is next week", QStringLiteral("è nella prossima settimana")},
        {"is in the next 14 days", QStringLiteral("è nei prossimi 14 giorni")},
        {"is in the next two weeks", QStringLiteral("è nelle prossime due settimane")},
        {"is in the next 30 days", QStringLiteral("è nei prossimi 30 giorni")},
        {"is next month", QStringLiteral("è nel prossimo mese")},
        {"is next year", QStringLiteral("è nel prossimo anno")},
        {"is in the future", QStringLiteral("è nel futuro")},
        {" and ", QStringLiteral(" e ")},
        {" or ", QStringLiteral(" o ")},
        {"not (%1)", QStringLiteral("non (%1)")},
        {"blank", QStringLiteral("vuoto")},
        {"Show all", QStringLiteral("Mostra tutti")},
        {"Condition…", QStringLiteral("Condizione…")},
        {"Search", QStringLiteral("Cerca")},
        {"Total %1", QStringLiteral("Totale %1")},
        {"Change…", QStringLiteral("Modifica…")},
        {"Clear", QStringLiteral("Annulla filtro")},
        {"Filters used before", QStringLiteral("Filtri usati in precedenza")},
        {"Remove this condition", QStringLiteral("Elimina questa condizione")},
        {"All of these", QStringLiteral("Tutte queste")},
        {"Any of these", QStringLiteral("Almeno una di queste")},
        {"Not all of these", QStringLiteral("Non tutte queste")},
        {"None of these", QStringLiteral("Nessuna di queste")},
        {"+ Condition", QStringLiteral("+ Condizione")},
        {"Add a condition to this group", QStringLiteral("Aggiunge una condizione a questo gruppo")},
        {"+ Group", QStringLiteral("+ Gruppo")},
        {"Add a group with a join of its own", QStringLiteral("Aggiunge un gruppo con una propria unione")},
        {"Remove this group", QStringLiteral("Elimina questo gruppo")},
        {"Filter", QStringLiteral("Filtro")},
        {"OK", QStringLiteral("OK")},
        {"Cancel", QStringLiteral("Annulla")},
        {"&Cancel", QStringLiteral("&Annulla")},
        {"Apply", QStringLiteral("Applica")},
        {"&Yes", QStringLiteral("&Sì")},
        {"&No", QStringLiteral("&No")},
        {"Cu&t", QStringLiteral("&Taglia")},
        {"&Copy", QStringLiteral("&Copia")},
        {"&Paste", QStringLiteral("&Incolla")},
        {"&Undo", QStringLiteral("&Annulla")},
        {"&Redo", QStringLiteral("&Ripeti")},
        {"Delete", QStringLiteral("Elimina")},
        {"Select All", QStringLiteral("Seleziona tutto")},
    };
    return known;
}

} // namespace

// Context, disambiguation and number are ignored. A source text therefore has one translation
// wherever it is asked for: "Clear" is "Annulla filtro" in every context, and changing an entry
// changes all these places. Plural forms are not told apart.
QString ItalianTexts::translate(const char *, const char *sourceText, const char *, int) const
{
    // fromRawData() does not copy the bytes; that suffices because the key lives only for this
    // lookup and value() does not insert it. An unknown text gives a null QString, on which Qt
    // asks the next translator and in the end shows the source text.
    return texts().value(QByteArray::fromRawData(sourceText, qsizetype(qstrlen(sourceText))));
}
