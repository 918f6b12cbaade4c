#include "column_code.h"
#include "common/card/object_key.h"
#include "common/card/object_types.h"
#include "common/log/guarded.h"
#include "common/messages/message_service.h"
#include "common/text/dates_and_times.h"
#include "common/text/fields.h"
#include "common/text/path_parts.h"
#include "common/text/translated_texts.h"
#include "common/xml/xml_attributes.h"
#include "kor_dbisam_table.h"
#include "toolkit/core/format_settings.h"

#include <algorithm>

namespace {

constexpr int Slot = 15; // of a value in the usual request
constexpr int Seconds = 120;

// The host answers for codes, with their descriptions, in one of these columns; else in the first one.
struct KeyColumns
{
    QString key, description;
};

KeyColumns keyColumnsOf(const TKorDBIsamTable &table)
{
    for (const KeyColumns &known : {KeyColumns{QStringLiteral("_CO__GE"), QStringLiteral("_DE__GE")},
             KeyColumns{QStringLiteral("_CODICE"), QStringLiteral("_DESCRI")}}) {
        if (table.findField(known.key))
            return known;
    }
    return {table.columns().empty() ? QString() : table.columns().front()->fCod, {}};
}

QString objectFieldOf(const tColumnInfo &column)
{
    return column.fOgF.isEmpty() ? column.fCod
                                 : UI_GetStringBetween(column.fOgF, QStringLiteral("["), QStringLiteral("]"));
}

// Dates are kept in the server's form already.
QString serverText(const QVariant &value, const QString &type)
{
    if (value.typeId() == QMetaType::Double)
        return QString::number(value.toDouble(), 'f', QLocale::FloatingPointShortest)
            .replace(QLatin1Char('.'), toolkit::FormatSettings::current().dataDecimalSeparator);
    if (value.typeId() == QMetaType::QDate)
        return UI_FormatDate(type, value.toDate());
    return UI_IsDateType(type) ? value.toString() : UI_ToServerValue(type, value.toString());
}

} // namespace

bool TKorDBIsamTable::AggiungiColonna(const AttributeRequest &request, QString &ColonneAggiunte)
{
    return guarded("TKorDBIsamTable.AggiungiColonna", [&] {
        // A number names no object: equal ones may stand for different things.
        const tColumnInfo *column = DBIsamTableGetColumnInfo(request.field);
        return addAttributes(request, ColonneAggiunte, column && column->fOgg == QLatin1String("NR"));
    });
}

bool TKorDBIsamTable::AggiungiColonnaDaNumerica(const AttributeRequest &request, QString &ColonneAggiunte)
{
    return guarded("TKorDBIsamTable.AggiungiColonna", [&] { return addAttributes(request, ColonneAggiunte, true); });
}

bool TKorDBIsamTable::addAttributes(AttributeRequest request, QString &added, bool byRow)
{
    const tColumnInfo *source = DBIsamTableGetColumnInfo(request.field);
    if (!source)
        return false;
    request.field = objectFieldOf(*source);
    const int field = DBIsamTableGetFieldIndexByName(request.field);
    if (field < 0)
        return false;
    const QString type = source->fOgV ? objectType(currentRecord(), *source) : source->fOgg;

    const bool usual = request.service.isEmpty();
    if (usual)
        request.service = QStringLiteral("F(TRE;MISER_25;GET.GER) 1(OG;;%1) 2(%2;%3;%4) 3(;;%5) P(ATT(%4))")
                              .arg(type, request.attribute.type, request.attribute.parameter, request.attribute.code,
                                  codeOfField(request.field).left(100));

    QString values;
    std::vector<qint64> keys; // of the records whose values are sent, where each gets an answer of its own
    const auto append = [&](const QVariant &value) {
        const QString text = serverText(value, type);
        values += usual ? text.leftJustified(Slot, QLatin1Char(' '), true) : text + QLatin1Char('|');
    };
    if (byRow) {
        for (int record = 0; record < recordCount(); ++record) {
            if (const QVariant value = this->value(record, field); !value.isNull()) {
                append(value);
                keys.push_back(keyOf(record));
            }
        }
    } else {
        for (const QVariant &value : distinctValues(request.field)) {
            if (!value.isNull())
                append(value);
        }
    }
    if (values.isEmpty())
        return false;

    const HostRequest call{.id = QStringLiteral("ADDCOLUMN"),
        .function = request.service,
        .xml = values,
        .seconds = Seconds,
        .trace = true};
    const tSyncCall &host = OnGetSyncXml ? OnGetSyncXml : hostRequests().syncCall;
    const QString answer = host ? host(call) : QString();
    tSchedaDomDocument document;
    if (answer.isEmpty() || !document.LoadCustomXml(answer, true) || !document.root().child(QStringLiteral("Griglia")))
        return false;

    const Pointer fetched = make();
    fetched->DataAsString = DataAsString;
    fetched->OnSolveFormula = OnSolveFormula;
    fetched->OnGetSyncXml = OnGetSyncXml;
    fetched->ElaboraXml(
        document, {.onDisk = storage() == Storage::Disk, .cellLimit = fCelleMax, .silent = !byRow, .font = m_font});
    {
        const toolkit::ControlsOff off(*this);
        mergeColumns(*fetched, request, source->fCod, keys, added);
    }

    // The answer may name one more attribute, of the objects that have just come.
    const XmlNode setup = document.root().selectFirst(QStringLiteral("Setup/Program/EXB/Setup"));
    const QString next = GetAttributeString(setup, QStringLiteral("Ger"));
    const QString name = UI_ExtractString(next, 2, QLatin1Char('|'));
    if (!name.isEmpty()) {
        const QString direct = QLatin1Char('_') + name;
        const QString nextField = findField(direct) ? direct : QStringLiteral("_I_") + name;
        if (const tColumnInfo *column = DBIsamTableGetColumnInfo(nextField)) {
            const QString attribute = UI_ExtractString(next, 3, QLatin1Char('|'));
            const ObjectKey key = ObjectKey::fromText(attribute);
            return addAttributes({.service = UI_ExtractString(next, 4, QLatin1Char('|')),
                                     .field = nextField,
                                     .title = column->fTxt,
                                     .attribute = {key.type, key.parameter, key.code}},
                added, false);
        }
    }
    SetupFieldsDisplay(true);
    showNumbers();
    return true;
}

// By the codes of the objects or, where each record has sent its own value, by the order in which these went out.
void TKorDBIsamTable::mergeColumns(TKorDBIsamTable &fetched, const AttributeRequest &request, const QString &source,
    const std::vector<qint64> &keys, QString &added)
{
    const bool byRow = !keys.empty();
    const KeyColumns known = keyColumnsOf(fetched);
    const tColumnInfo *master = DBIsamTableGetColumnInfo(request.field);
    for (const auto &column : fetched.columns()) {
        if (column->fCod == known.key)
            continue;
        const bool isDescription = column->fCod == known.description;
        tColumnInfo info = *column;
        if (isDescription)
            info.fCod = request.field + QLatin1Char('_') + UI_CleanFileName(request.attribute.code);
        else
            info.fCod = (byRow ? QString() : request.field) + QStringLiteral("_I") + column->fCod;
        if (findField(info.fCod))
            continue; // the user has it already
        if (!request.newTitle.isEmpty())
            info.fTxt = request.newTitle;
        else if (request.attribute.parameter == QLatin1String("DEC"))
            info.fTxt = master ? master->fTxt : request.title;
        info.fParentField = source;
        info.fParentAttr = request.attribute.toText();

        const toolkit::TableField &field = fetched.field(column->fCod);
        addField({info.fCod, field.type(), field.size()});
        ColumnsInfo.add(info);
        m_pictures.insert(fetched.m_pictures);
        if (byRow) {
            for (size_t i = 0; i < std::min(keys.size(), size_t(fetched.recordCount())); ++i)
                updateRecord(keys[i], {{info.fCod, fetched.value(int(i), field.index())}});
        } else {
            const tColumnInfo *key = fetched.DBIsamTableGetColumnInfo(known.key);
            const bool asNumbers = master && key
                && ((master->fOgV && UI_IsNumericType(key->fOgg)) || (key->fOgV && UI_IsNumericType(master->fOgg)));
            fillField(info.fCod, fetched, column->fCod, {request.field, known.key, asNumbers});
        }
        added += codeOfField(info.fCod) + QLatin1Char('|');
    }
}

void TKorDBIsamTable::loadBarcodes(const QStringList &codes)
{
    for (const QString &field : codes) {
        const tColumnInfo *column = DBIsamTableGetColumnInfo(field);
        QString added;
        AggiungiColonna(
            {.service = QStringLiteral("F(FRM;JA_00_09;CRT.BRC) P(TIP(J) IMG(JPG) COL(%1))").arg(codeOfField(field)),
                .field = field,
                .title = column ? column->fTxt : QStringLiteral("Barcode"),
                .attribute = {{}, {}, QStringLiteral("BRCDE")}},
            added);
    }
}

void TKorDBIsamTable::RimuoviColonne(const QStringList &ListaCampi)
{
    for (const QString &code : ListaCampi) {
        const QString name = QLatin1Char('_') + code;
        if (!findField(name))
            continue;
        removeField(name);
        std::erase_if(
            ColumnsInfo, [&name](const auto &column) { return column->fCod.compare(name, Qt::CaseInsensitive) == 0; });
    }
    SetupFieldsDisplay(true);
    showNumbers();
}

QStringList TKorDBIsamTable::RebuildColListAgg(const QStringList &ListaCampi) const
{
    QStringList all = ListaCampi;
    for (qsizetype i = 0; i < all.size(); ++i) { // grows while it is read
        for (const auto &column : ColumnsInfo) {
            const QString code = codeOfField(column->fCod);
            if (column->fParentField == QString(QLatin1Char('_') + all.at(i)) && !all.contains(code))
                all << code;
        }
    }
    return all;
}

bool TKorDBIsamTable::CheckRimuoviColonne(const QStringList &ListaCampi) const
{
    if (RebuildColListAgg(ListaCampi).size() == ListaCampi.size())
        return true;
    const auto text = [](const char *code, const char *defaultText) {
        return translatedTexts().GetStringByNameDef(QString::fromLatin1(code), QString::fromUtf8(defaultText));
    };
    const QString caption = text("DLP.0354", "Attenzione");
    const QString question = text("DLP.0355",
                                 "Saranno rimosse anche le colonne aggiuntive derivanti dalla colonna che si sta "
                                 "rimuovendo.\r\n")
        + text("DLP.0352", "Si desidera continuare ugualmente?");
    return MessageService::current().ask({caption + QStringLiteral("\r\n") + question, caption, text("DLP.0334", "Sì")})
        != MessageService::No;
}

bool TKorDBIsamTable::UsedOggOrFormula(const tColumnInfo &Ci) const
{
    const QString reference = QLatin1Char('[') + Ci.fCod;
    return std::any_of(ColumnsInfo.begin(), ColumnsInfo.end(), [&reference](const auto &column) {
        return column->fFormula.contains(reference) || column->fOgg.contains(reference);
    });
}
