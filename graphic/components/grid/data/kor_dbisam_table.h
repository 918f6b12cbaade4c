#pragma once

#include "common/card/authorisations.h"
#include "common/card/column_info.h"
#include "common/card/host_requests.h"
#include "common/card/row_info.h"
#include "common/card/scheda_dom_document.h"
#include "toolkit/table/local_table.h"

#include <QFont>
#include <QHash>
#include <QImage>
#include <optional>

class tSetupColumnsInfo;

// How a table is built from its document.
struct GridTableOptions
{
    QString name = {}; // under which other components of the program find it; one is made up when empty
    int firstRow = 0; // rows before it belong to the header
    tSetupColumnsInfo *setupColumns = nullptr; // of an update service: their lengths win
    XmlNode start = {}; // where the columns stand, when not at the root
    bool onDisk = false;
    int cellLimit = 0; // for tables that are made from this one
    bool silent = false; // wrong columns are not told to the user
    std::optional<QFont> font = {}; // of the component that shows it: the widest texts are then looked for
};

// What a column says of records in a related table.
struct tRelation
{
    QString fCod; // the column
    QString fTbl;
    struct Match
    {
        QString field;
        QString value; // "[_CODE]" names a column of this table
    };
    std::vector<Match> fRel;
};

class TableUser;

// The table behind grids, charts, trees and input panels, made from the document of a section: a field for each column,
// the rows in the forms that the columns ask for, computed columns, and what components need to know to show them.
// Shared by all components that hold a pointer to it, and gone with the last one. Main thread.
class TKorDBIsamTable : public toolkit::LocalTable, public std::enable_shared_from_this<TKorDBIsamTable>
{
public:
    using Pointer = std::shared_ptr<TKorDBIsamTable>;
    static Pointer make();
    static Pointer find(const QString &name); // in any case of letters; none when nobody holds it
    ~TKorDBIsamTable() override;

    // kor_dbisam_table.cpp: building
    void ElaboraXml(const tSchedaDomDocument &Xml, const GridTableOptions &options);
    Pointer DBIsamTableCloneTable(const tSchedaDomDocument &Xml) const;
    const QString &name() const { return m_name; }

    // Whoever shows a shared table hears when one of them brings a new one in its place.
    void AddUserComponent(TableUser *user);
    void RemoveUserComponent(TableUser *user);
    void replaceBy(const Pointer &table, bool newColumns);

    // table_columns.cpp
    const tColumnsInfo &columns() const { return ColumnsInfo; }
    // As the rows of the document count them, also where related tables have joined.
    const tColumnsInfo &documentColumns() const { return m_master ? m_master->ColumnsInfo : ColumnsInfo; }
    tColumnInfo *DBIsamTableGetColumnInfo(const QString &Codice) const; // by field name
    int DBIsamTableGetFieldIndexByName(const QString &Cod) const; // with or without "_"; -1 when there is none
    int fieldOf(const tColumnInfo &column) const;
    // The type of what stands in a cell, which other cells of the record may say.
    QString objectType(int record, const tColumnInfo &column) const;
    QString DBIsamTableGetObject(int field) const; // of the current record; empty for numbers
    // A record in edit answers with what was written into it so far.
    QString cellText(int record, int field) const;
    void SetNumDecimal(const tColumnInfo &column);

    // table_rows.cpp: further pages add rows behind the present ones
    struct LoadErrors
    {
        int count = 0;
        QString first;
    };
    LoadErrors CompilaRighe(const QList<XmlNode> &rows);
    // A value that the user typed, as the table keeps it.
    QVariant NormalizzaValore(const QString &Valore, tColumnInfo &CI);
    // What the document says of a record beside its values; null for most.
    tRowInfo *rowInfoOf(qint64 key) const;
    tRowInfo *rowInfo(int record) const { return rowInfoOf(keyOf(record)); }
    // The picture that stands for a value; read while the rows are loaded, since it may have to come from the host.
    QImage picture(const QString &type, const QString &value) const;

    // table_formulas.cpp
    QString SubstituteFieldsValue(const QString &Stringa) const;
    static bool GetIsFieldFormula(const QString &Formula);
    // Of the current record: within the user's edit, or as an answer that nobody is told of.
    enum class Recalculation { IntoEdit, Deferred };
    void RecalculateFormulas(Recalculation how);

    // attribute_columns.cpp: columns that the host knows of the objects in another one
    struct Attribute
    {
        QString type, parameter, code;
        QString toText() const { return type + u';' + parameter + u';' + code; }
    };
    struct AttributeRequest
    {
        QString service = {}; // a function of the host; the usual one when empty
        QString field; // whose objects
        QString title = {}; // of that column
        QString newTitle = {};
        Attribute attribute;
    };
    // Adds the codes of the new columns, each with "|" behind. False when the host knows nothing.
    bool AggiungiColonna(const AttributeRequest &request, QString &ColonneAggiunte);
    bool AggiungiColonnaDaNumerica(const AttributeRequest &request, QString &ColonneAggiunte);
    void RimuoviColonne(const QStringList &ListaCampi);
    bool CheckRimuoviColonne(const QStringList &ListaCampi) const; // asks the user where further columns would go too
    QStringList RebuildColListAgg(const QStringList &ListaCampi) const; // with those that come from them
    bool UsedOggOrFormula(const tColumnInfo &Ci) const;

    // joined_table.cpp
    static Pointer joined(const TKorDBIsamTable &master, const std::vector<Pointer> &related, const QStringList &names);

    // derived_tables.cpp: for charts
    // The fields "Dati" as rows, with a column for each record that bears its text in the field "Asse".
    Pointer DBIsamTableTraslation(const QString &Asse, const QStringList &Dati) const;
    enum tDateGroupBy {
        GB_Hour,
        GB_Minute,
        GB_Sec,
        GB_Day,
        GB_Week,
        GB_WeekDay,
        GB_Month,
        GB_2Month,
        GB_Quarter,
        GB_4Month,
        GB_6Month,
        GB_Year,
        GB_None
    };
    struct GapOptions
    {
        tDateGroupBy groupBy = GB_None;
        bool insertNullMinDelta = false;
        bool insertMonday = false; // fills Saturdays …
        bool insertSunday = false; // … and Sundays
    };
    // Axis and series, with records of zeros for the dates that are missing between two records.
    Pointer DBIsamTableAddNullValue(GapOptions options) const;

    bool DataAsString = true; // dates stay digits; charts need them as dates
    std::function<QString(const QString &formula)> OnSolveFormula; // of the card
    tSyncCall OnGetSyncXml; // of the program when empty
    int fCelleMax = 0;
    int TotalCells = 0;
    int RowCount = 0; // loaded so far
    bool HasFormula = false;
    bool HasRowHeights = false;
    bool HasRiStyles = false;
    std::vector<tRelation> Relations;

private:
    TKorDBIsamTable() = default;

    // What the column's type makes of its values.
    struct ColumnLoader;
    class RowLoader;

    std::vector<toolkit::FieldDefinition> defineColumns(const QList<XmlNode> &columns, const GridTableOptions &options);
    toolkit::FieldDefinition fieldFor(tColumnInfo &column, bool silent) const;
    void readColumn(const XmlNode &node, tColumnInfo &column, const GridTableOptions &options);
    void readRelations(const XmlNode &node, const tColumnInfo &column);
    void SetupFieldsDisplay(bool first);
    void showNumbers(); // the display format of all of them
    void showMissing(const LoadErrors &errors) const;
    void loadBarcodes(const QStringList &codes);

    QString fieldText(const QString &name) const;
    QString expandFormula(const QString &formula, QStringList &within) const;
    QVariant formulaValue(const tColumnInfo &column) const;
    void loadPicture(const QString &type, const QString &value);

    bool addAttributes(AttributeRequest request, QString &added, bool byRow);
    void mergeColumns(TKorDBIsamTable &fetched, const AttributeRequest &request, const QString &source,
        const std::vector<qint64> &keys, QString &added);
    void createFromColumns(Storage storage);

    QString m_name;
    std::vector<TableUser *> m_users;
    std::shared_ptr<const TKorDBIsamTable> m_master; // of a joined table: has the rows of the document
    TAuthList Authorization;
    tColumnsInfo ColumnsInfo;
    tRowsInfo RowsInfo;
    struct Page
    {
        qint64 firstKey;
        int firstRow; // in RowsInfo
        int count;
    };
    std::vector<Page> m_pages; // of rows that came from documents
    QHash<QString, QImage> m_pictures;
    std::optional<QFont> m_font;
    int m_firstRow = 0;
};

// A component that shows a table, by AddUserComponent. It may end while others hear of a change.
class TableUser
{
public:
    virtual ~TableUser() = default;
    virtual void SwitchTable(const TKorDBIsamTable::Pointer &table, bool newColumns) = 0;
};
