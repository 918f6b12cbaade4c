/*
 * Turns a document into a filled table and keeps track of tables by name and by the components
 * that show them. ElaboraXml clears what an earlier document left, reads rights and columns,
 * creates the fields, loads the rows and then fixes the number formats; later steps rely on what
 * the earlier ones stored. Tables made here are shared pointers, and the list behind find() holds
 * them weakly, so it never keeps one alive.
 */
#include "kor_dbisam_table.h"

#include "common/log/guarded.h"
#include "common/messages/message_service.h"
#include "common/text/translated_texts.h"
#include "common/xml/xml_attributes.h"
#include "grid_document.h"
#include "toolkit/core/liveness.h"

#include <algorithm>

namespace {

constexpr int MostCellsInMemory = 15'000;
constexpr int MostColumns = 250;

std::vector<std::weak_ptr<TKorDBIsamTable>> &namedTables()
{
    static std::vector<std::weak_ptr<TKorDBIsamTable>> tables;
    return tables;
}

QString nextName()
{
    static int number = 0;
    return QStringLiteral("T%1").arg(++number);
}

// Pictures and charts make a table large whatever its number of cells.
bool isHeavy(const XmlNode &column)
{
    static const QStringList types = {QStringLiteral("J4BAR"), QStringLiteral("J4PIE"), QStringLiteral("J4BRC"),
        QStringLiteral("J4IMG"), QStringLiteral("J4ICO"), QStringLiteral("J4BTN"), QStringLiteral("VOCOD_VER")};
    return types.contains(column.attribute(QStringLiteral("Ogg")));
}

} // namespace

TKorDBIsamTable::Pointer TKorDBIsamTable::make()
{
    // The last component may let go while an event of the table is still on its way.
    const Pointer table(new TKorDBIsamTable, [](TKorDBIsamTable *table) { toolkit::retire(table); });
    auto &tables = namedTables();
    // Entries of tables that are gone are dropped here, so the list does not grow with tables long
    // released.
    std::erase_if(tables, [](const auto &known) { return known.expired(); });
    tables.push_back(table);
    return table;
}

TKorDBIsamTable::Pointer TKorDBIsamTable::find(const QString &name)
{
    // Names are read at the time of the search because a table is listed before ElaboraXml names
    // it. When two share a name, the one made first answers.
    for (const auto &known : namedTables()) {
        const Pointer table = known.lock();
        if (table && table->m_name.compare(name, Qt::CaseInsensitive) == 0)
            return table;
    }
    return {};
}

TKorDBIsamTable::~TKorDBIsamTable() = default;

void TKorDBIsamTable::AddUserComponent(TableUser *user)
{
    m_users.push_back(user);
}

void TKorDBIsamTable::RemoveUserComponent(TableUser *user)
{
    std::erase(m_users, user);
}

void TKorDBIsamTable::replaceBy(const Pointer &table, bool newColumns)
{
    // SwitchTable may add or remove users, so the loop runs over a copy and asks the live list
    // before each call; a user that has left in the meantime may no longer exist.
    const std::vector<TableUser *> users = m_users;
    for (TableUser *user : users) {
        if (std::find(m_users.begin(), m_users.end(), user) != m_users.end())
            user->SwitchTable(table, newColumns);
    }
}

void TKorDBIsamTable::ElaboraXml(const tSchedaDomDocument &Xml, const GridTableOptions &options)
{
    guarded("TKorDBIsamTable.CreateMemoryTableFromXml", [&] {
        m_name = options.name.trimmed().isEmpty() ? nextName() : options.name;
        m_font = options.font;
        fCelleMax = options.cellLimit;
        m_firstRow = options.firstRow;
        Authorization.clear();
        ColumnsInfo.clear();
        RowsInfo.clear();
        Relations.clear();
        m_pages.clear();
        m_pictures.clear();
        RowCount = 0;
        HasFormula = HasRowHeights = HasRiStyles = false;

        const XmlNode root = Xml.root();
        const XmlNode start = options.start ? options.start : root;
        // Rights must be known before defineColumns, where columns with an authorisation number
        // are checked against them.
        const XmlNode rights = start.selectFirst(QStringLiteral("Setup/Program/Authorization"));
        if (!GetAttributeString(rights, QStringLiteral("Class")).isEmpty())
            Authorization.push_back({QStringLiteral("COL.BAR"), GetAttributeString(rights, QStringLiteral("AUA")),
                GetAttributeString(rights, QStringLiteral("Value"))});

        const GridDocument document(root, start);
        QList<XmlNode> columns = document.columns();
        const QList<XmlNode> rows = document.rows();
        // Multiplied in 64 bits and capped at the largest int. The count is taken before surplus
        // columns are cut: 300 columns by 60 rows make 18,000 cells and go to disk, although the
        // 250 columns kept would make 15,000, which is still within the limit for memory.
        TotalCells = int(std::min<qint64>(qint64(columns.size()) * rows.size(), std::numeric_limits<int>::max()));
        if (columns.size() > MostColumns) {
            if (!options.silent)
                UI_ShowMessage(QStringLiteral("Il numero di colonne descritte supera il numero massimo consentito. "
                                              "Verranno mostrate solo le prime %1 colonne")
                                   .arg(MostColumns));
            columns.resize(MostColumns);
        }
        const bool heavy = std::any_of(columns.begin(), columns.end(), isHeavy);
        const bool onDisk = TotalCells > MostCellsInMemory || heavy || options.onDisk;

        const std::vector<toolkit::FieldDefinition> fields = defineColumns(columns, options);
        create(fields, onDisk ? Storage::Disk : Storage::Memory);
        // The first pass sets titles, widths and a provisional number format; the second, after
        // the rows, sets the final formats from the decimals known by then.
        SetupFieldsDisplay(true);
        const LoadErrors errors = CompilaRighe(rows.mid(m_firstRow));
        SetupFieldsDisplay(false);
        first();
        if (errors.count > 0 && !options.silent)
            showMissing(errors);

        QStringList barcodes;
        for (const auto &column : ColumnsInfo) {
            if (column->fOgg == QLatin1String("J4BRC"))
                barcodes << column->fCod;
        }
        loadBarcodes(barcodes);
    });
}

void TKorDBIsamTable::showMissing(const LoadErrors &errors) const
{
    const auto text = [](const char *code, const char *defaultText) {
        return translatedTexts().GetStringByNameDef(QString::fromLatin1(code), QString::fromUtf8(defaultText));
    };
    QString message = text("DLP.0166", "Alcuni valori") + QLatin1Char(' ') + text("DLP.0167", "non sono corretti")
        + QStringLiteral(" (") + text("DLP.0169", "il primo: riga") + QLatin1Char(' ') + errors.first
        + QStringLiteral(".) ");
    if (errors.count > 1)
        message += text("DLP.0302", "Totale errori:") + QLatin1Char(' ') + QString::number(errors.count)
            + QStringLiteral(". ");
    UI_ShowMessage(message + text("DLP.0168", "I valori errati non sono mostrati."));
}

// Each grid of totals or of a group becomes a table like this one.
TKorDBIsamTable::Pointer TKorDBIsamTable::DBIsamTableCloneTable(const tSchedaDomDocument &Xml) const
{
    constexpr int CellLimit = 150'000;
    const Pointer clone = make();
    // These must be set before ElaboraXml: DataAsString, for one, decides there whether a date
    // column becomes a text or a date field.
    clone->DataAsString = DataAsString;
    clone->OnSolveFormula = OnSolveFormula;
    clone->OnGetSyncXml = OnGetSyncXml;
    clone->ElaboraXml(Xml, {.onDisk = true, .cellLimit = CellLimit, .font = m_font});
    // Fills are matched by position, not by code, and columns beyond the shorter list keep their
    // own.
    const size_t shared = std::min(ColumnsInfo.size(), clone->ColumnsInfo.size());
    for (size_t i = 0; i < shared; ++i)
        clone->ColumnsInfo[i]->fFill = ColumnsInfo[i]->fFill;
    return clone;
}
