#pragma once

#include "cell_styles.h"
#include "common/card/component_interface.h"
#include "common/card/component_roles.h"
#include "data/kor_dbisam_table.h"
#include "grid_settings.h"
#include "text_viewer.h"
#include "toolkit/gridview/grid_view.h"

#include <QSet>

// The matrix of a section: shows its table with groups, totals and styles as the setup says, tells the card what the
// user does there, and keeps his place when new data come. Its operations stand in files by subject; each group below
// names its file.
class tSchedaDbGrid : public toolkit::GridView,
                      public iSchedaComponent,
                      public ReloadableComponent,
                      public UserSetupComponent,
                      public DragSource,
                      public CurrentItem,
                      public SizedComponent,
                      public NamedComponent,
                      public PrintingComponent,
                      private TableUser
{
    Q_OBJECT

public:
    explicit tSchedaDbGrid(QWidget *parent = nullptr);
    ~tSchedaDbGrid() override;

    // db_grid.cpp: building and reloading
    void ElaboraXml(const ComponentPlace &place, const tSchedaDomDocument &Xml, const XmlNode &SetupNode) override;
    void ReloadProcedure(const tSchedaDomDocument &Xml, const XmlNode &SetupNode) override;
    void ClearKeepSetup() override { m_settings.keepSetup = false; }
    const TKorDBIsamTable::Pointer &Tabella() const { return fTabella; }
    const GridSettings &settings() const { return m_settings; }
    QString componentClassName() const override { return QStringLiteral("tSchedaDbGrid"); }
    QSize CalcAutoFit() const override;
    QString GeneratePrintInfo() override;

    // joined_view.cpp: what the grid shows of its tables; from 0 the related ones
    enum { DefaultTable = -2, MasterTable = -1 };
    void DBGridProcessChangeTable(int Idx);

    // grid_columns.cpp; columns are numbered as the fields of the table
    tColumnInfo *columnInfo(int column) const;
    int columnOf(const QString &code) const; // with or without "_"; -1 when there is none

    // grid_layout.cpp: the present look as a setup, and back
    GridLayout currentLayout() const;
    void PrepareUserSetup(XmlNode setup) override;
    void SaveUserSetup(XmlNode setup, const QString &name) override;

    // grid_texts.cpp
    QString DBGridGetObject(int record, int column) const; // the type of the object in a cell
    QString DBGridGetFieldValue(int record, int column) const;

    // grid_variables.cpp
    enum class Rows { Focused, Marked };
    QStringList CompileVariables(int column, Rows rows = Rows::Focused) const;
    std::vector<int> markedRecords() const;
    QStringList GetCurrentItemVariables() const override;
    QString SubstituteFieldsValue(const QString &text, int record) const;
    QString SubstituteSummaryFieldsValue(const QString &text, int groupRow) const; // -1: the totals of all
    QStringList GetDragList() const override;
    QString GetDropInfo() const override { return fGridDraggedValue; }

    // grid_painting.cpp
    CellLook lookOf(int record, int column) const; // by type, row, rules and styles

    // grid_events.cpp: what the user does reaches the targets of the section
    bool ProcessEvent(tSchedaEventType event, int column, const QString &cargo = {}, const QStringList &dragList = {});
    void DBGridKeyEnter(); // the default action of the focused cell

    // group_state.cpp
    void CollapseOneLevel();
    void ExpandOneLevel();
    QString groupState() const; // "*NONE" when all are closed

private:
    // While it lives, changes of the focus are the grid's own and no event of the user's.
    class OwnChange;

    void Setup(const XmlNode &node);
    void keepLayout(const XmlNode &node);
    void buildTable(const tSchedaDomDocument &Xml, const XmlNode &SetupNode, bool newColumns);
    void prepareDocument(const XmlNode &root);
    TKorDBIsamTable::Pointer CreaTabella(const tSchedaDomDocument &Xml) const;
    void addAttributeColumns(TKorDBIsamTable &table, const XmlNode &root, const XmlNode &SetupNode);
    TKorDBIsamTable::Pointer takeMaster(const TKorDBIsamTable::Pointer &table);
    void showTable();
    void applyLook();

    // joined_view.cpp
    TKorDBIsamTable::Pointer CreateSecondaryTables(const tSchedaDomDocument &Xml);
    void offerTables(const QStringList &names);
    void SwitchTable(const TKorDBIsamTable::Pointer &table, bool newColumns) override;
    void showOther(const TKorDBIsamTable::Pointer &table, bool keepsLayout);

    // grid_columns.cpp
    void PrepareSchedaDBGrid();
    void describeColumns();
    void applySort();
    void applyGroups();
    void applyTotals();
    void PrepareColumnsOrder();
    void fixColumns();
    void fitColumns();
    void widenForTotals();
    void applyWidths();
    int DoBestFitColumn(int column) const; // grid_best_fit.cpp
    int widestContent(int column, const tColumnInfo &info) const;
    int headerWidth(int column, const QString &caption) const;
    QIcon headerIcon(const tColumnInfo &info) const;

    // grid_focus.cpp
    void SetDbGridFocusedNode();
    void DBGridRowChanged();
    void DBGridColChanged();
    QString detailHint(int record) const;
    struct Position
    {
        int topRow = 0;
        int row = -1;
        int rowCount = 0;
        QString key, topKey; // texts of the key column
    };
    Position position() const;
    void focusAfterReload(const Position &before);
    void focusRowOfData(int row);
    int keyColumn() const;

    // grid_texts.cpp
    void connectTexts(int column);
    double numberIn(int record, int column) const;

    // grid_painting.cpp, grid_headers.cpp
    void connectPainting();
    CellLook styledLook(int record, int column, CellLook look) const;
    QFont fontOf(const DisplayFont &look) const;
    void paintDataCell(toolkit::CellPaint &cell) const;
    bool paintPicture(toolkit::CellPaint &cell, const tColumnInfo &info, const QString &type) const;
    void paintRadioButton(const toolkit::CellPaint &cell) const;
    bool isRepeated(int row, int column) const;
    int heightOfCell(int record, int column) const;
    bool isMarked(int record) const { return !m_marked.isEmpty() && m_marked.contains(m_shown->keyOf(record)); }
    void paintHeaderCell(toolkit::CellPaint &cell) const;
    void prepareHeaderRows();
    QString headerText(const tColumnInfo &info, int column, const QString &value) const;
    struct HeaderRow
    {
        int height; // 0: as the rows below
        QStringList values; // of the document
        QStringList texts = {}; // by column
    };
    int heightOfHeaderRow(const HeaderRow &row) const;
    int heightOfHeaderRows() const;
    int heightOfHeader() const;
    void paintGroupCell(toolkit::CellPaint &cell) const;
    QString GetGroupCaption(int row) const;
    QString CalculateFooterValue(int column, int groupRow, const QString &text) const;
    bool isCounted(int column) const;

    // grid_events.cpp
    void connectEvents();
    void markRows(const toolkit::BandedHit &hit, Qt::KeyboardModifiers modifiers);
    void clearMarks();
    void showLongText(const toolkit::BandedHit &hit);
    void closeLongText();
    void startDragOf(const toolkit::BandedHit &hit, QMimeData &data);
    void takeDrop(const toolkit::BandedHit &hit, const QString &cargo, const QStringList &dragList);
    bool runButton(int column);

    // group_state.cpp
    QString groupKey(int row) const;
    void applyGroupState(const QString &state);
    void openDownTo(int level);

    ComponentPlace m_place;
    GridSettings m_settings;
    TKorDBIsamTable::Pointer fTabella; // of the section's own data
    TKorDBIsamTable::Pointer m_default; // the same, or joined with related tables
    TKorDBIsamTable::Pointer m_shown; // one of all these, as the user chose
    std::vector<TKorDBIsamTable::Pointer> m_related;
    std::vector<tColumnInfo *> m_columns; // by number; none for the key and the mark of the table
    tDisplayAttributes m_ownStyles; // of a grid without a card
    CellStyles m_styles;
    std::vector<HeaderRow> m_headerRows; // the first rows of the data, where they stand in the header
    QSet<qint64> m_marked; // rows that the user marked beside the selection, by their keys
    qint64 m_lastMarked = 0; // where a range of marks begins
    std::vector<int> m_fittedWidths; // by column, before the user and the setup changed them
    int m_ownChanges = 0;
    QPointer<tServiceInPlaceEdit> fServiceInPlaceEditor;
    QString fGridDraggedValue;
};
