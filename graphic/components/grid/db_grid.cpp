/*
 * Builds the grid from a document and its setup, and rebuilds it when new data arrive. ElaboraXml
 * and ReloadProcedure first settle the settings, on which everything after depends; buildTable
 * then prepares the document, finds or makes a table and hands it to the view, and showTable
 * applies look, columns and groups. fTabella is the main table, m_default the one to show at
 * first, which is a joined one if secondary tables could be made, and m_shown the one in view.
 */
#include "db_grid.h"

#include "common/card/init_datas.h"
#include "common/card/io_modes.h"
#include "common/images/picture_file.h"
#include "common/log/guarded.h"
#include "common/text/encoding_info.h"
#include "common/text/fields.h"
#include "common/text/translated_texts.h"
#include "common/xml/xml_attributes.h"
#include "data/column_code.h"
#include "data/formula_columns.h"
#include "data/grid_document.h"
#include "own_change.h"
#include "row_attributes.h"

#include <algorithm>

namespace {

constexpr auto Generic = "Generico";

QString text(const char *code, const char *defaultText)
{
    return translatedTexts().GetStringByNameDef(QString::fromLatin1(code), QString::fromUtf8(defaultText));
}

// Barcodes and refused columns are hidden, whatever the document says.
bool isAlwaysHidden(const tColumnInfo &column)
{
    return column.fOgg == QLatin1String("J4BRC") || column.fIO == QLatin1String("N");
}

// Whether a document has the columns of the present table, in their order and as visible as they are. Those that the
// setup adds stand in no document.
bool MatchColumns(const XmlNode &root, const TKorDBIsamTable &table, const QStringList &added)
{
    std::vector<const tColumnInfo *> present;
    for (const auto &column : table.columns()) {
        if (column->fParentField.isEmpty() && !added.contains(codeOfField(column->fCod)))
            present.push_back(column.get());
    }
    QList<XmlNode> columns = GridDocument(root).columns();
    // Takes the nodes out of the list only; the document keeps its columns.
    columns.removeIf([&added](const XmlNode &column) {
        return GridDocument::isAttributeColumn(column)
            || added.contains(GetAttributeString(column, QStringLiteral("Cod")));
    });
    // Both ends are given, so a different number of columns is a mismatch as well.
    return std::equal(columns.begin(), columns.end(), present.begin(), present.end(),
        [&table](const XmlNode &node, const tColumnInfo *column) {
            const bool isVisible = UI_IsVisibleIO(GetAttributeString(node, QStringLiteral("IO")));
            // For columns that are hidden anyway the document's word is ignored. Otherwise a
            // barcode that it calls visible would make every reload look like one with new
            // columns.
            return column->fCod == fieldNameOf(GetAttributeString(node, QStringLiteral("Cod")))
                && (isAlwaysHidden(*column) || table.field(column->fCod).display.visible == isVisible);
        });
}

} // namespace

tSchedaDbGrid::tSchedaDbGrid(QWidget *parent)
    : GridView(parent)
{
    changeOptions().noDataText = text("DLP.0375", "Nessun dato da visualizzare.");
    changeGridOptions().groupByHint = text("DLP.0374", "Trascina qui l'intestazione di una colonna per raggruppare");
    connectPainting();
    connectEvents();
}

tSchedaDbGrid::~tSchedaDbGrid()
{
    // There is no table yet if no document was ever loaded.
    if (fTabella)
        fTabella->RemoveUserComponent(this);
    // The table goes with its last owner, and tells its listeners so: by then this is no grid any more.
    data().setTable(nullptr);
}

void tSchedaDbGrid::Setup(const XmlNode &node)
{
    gridSetupReader().read(m_settings, node, Callbacks.section.GetAttributeWithFormula);
}

// The user's own look counts in place of the setup's.
void tSchedaDbGrid::keepLayout(const XmlNode &node)
{
    // The cast replaces only the layout part. The rest of the settings, such as the formulas,
    // stays as the last setup left it, apart from the group state and any styles given by the
    // node.
    static_cast<GridLayout &>(m_settings) = currentLayout();
    m_settings.groupState = groupState();
    if (node.hasAttribute(QStringLiteral("Styles")))
        m_settings.styles = GetAttributeString(node, QStringLiteral("Styles"));
}

void tSchedaDbGrid::ElaboraXml(const ComponentPlace &place, const tSchedaDomDocument &Xml, const XmlNode &SetupNode)
{
    m_place = place;
    guarded("tSchedaDBGrid.CreateFromXml", QString::fromLatin1(Generic), m_place.windowCode, [&] {
        // Styles of the surrounding place win, and the grid's own are filled only without them.
        // They live in a member because a pointer to them is kept.
        if (!m_place.styles) {
            m_ownStyles.AddDefaultStyles();
            m_ownStyles.LoadFromXmlNode(globalStylesNode());
        }
        m_styles.setStyles(m_place.styles ? m_place.styles : &m_ownStyles);
        Setup(SetupNode);
        buildTable(Xml, SetupNode, true);
        showTable();
        SetDbGridFocusedNode();
    });
}

void tSchedaDbGrid::ReloadProcedure(const tSchedaDomDocument &Xml, const XmlNode &SetupNode)
{
    guarded("tSchedaDBGrid.DBGridReloadProcedure", QString::fromLatin1(Generic), m_place.windowCode, [&] {
        // Has to be found out before buildTable, which replaces fTabella and adds computed columns
        // to the document. The formulas are still those of the former setup, as the present table
        // was made with them.
        const bool sameColumns =
            fTabella && MatchColumns(Xml.root(), *fTabella, formulaColumnCodes(m_settings.formulas));
        // Taken now, while the old rows are still there; focusAfterReload needs it after they are
        // gone.
        const Position before = position();
        // A setup that came with the data was made for the columns that the user saw.
        const XmlNode setup = sameColumns && SetupNode ? SetupNode : Callbacks.section.GetCurrentSetupNode();
        // The present layout is kept only while the default table is in view, as it would
        // otherwise describe the columns of another table. If there is no setup either, the
        // settings stay as they are.
        if (m_settings.keepSetup && sameColumns && m_shown == m_default)
            keepLayout(setup);
        else if (setup)
            Setup(setup);
        buildTable(Xml, setup, !sameColumns);
        showTable();
        if (sameColumns)
            focusAfterReload(before);
        else
            SetDbGridFocusedNode();
    });
}

void tSchedaDbGrid::buildTable(const tSchedaDomDocument &Xml, const XmlNode &SetupNode, bool newColumns)
{
    const XmlNode root = Xml.root();
    // Comes before the table is made, since CreaTabella reads the columns added here and needs the
    // number of header rows.
    prepareDocument(root);
    TKorDBIsamTable::Pointer table;
    // A table is looked up by name only for the first build, and one that is found is used with
    // the rows it has. Later builds make a new table from the document.
    if (!m_settings.tableName.isEmpty() && !fTabella)
        table = TKorDBIsamTable::find(m_settings.tableName);
    if (!table)
        table = CreaTabella(Xml);
    addAttributeColumns(*table, root, SetupNode);

    const OwnChange own(*this);
    clearMarks();
    closeLongText();
    // The old tables live on until the grid shows the new ones.
    const TKorDBIsamTable::Pointer before = takeMaster(table);
    // Neither this nor the next variable is read again. They only hold references, so that no
    // table is destroyed while the view still points to it.
    const TKorDBIsamTable::Pointer shownBefore = m_shown;
    const auto relatedBefore = std::exchange(m_related, {});
    m_default = table;
    // fTabella stays the table of the document itself; a joined one only takes its place in view.
    if (root.child(QStringLiteral("Tabelle"))) {
        if (const TKorDBIsamTable::Pointer joined = CreateSecondaryTables(Xml))
            m_default = joined;
    }
    m_shown = m_default;
    // The view gets a bare pointer, so m_shown must own the table first and keep it for as long as
    // it is shown.
    data().setTable(m_shown.get());
    // Comes last, when this grid has already moved to the new table. There is nothing to replace
    // at the first build.
    if (before && before != table)
        before->replaceBy(table, newColumns);
}

// What the setup makes of a document before it becomes a table.
void tSchedaDbGrid::prepareDocument(const XmlNode &root)
{
    m_headerRows.clear();
    // The first rows become header rows, and CreaTabella starts behind them. With "fixedTop" at 2
    // the table begins at row 2; if the document has fewer rows, only those count.
    for (const XmlNode &row : GridDocument(root).rows().mid(0, m_settings.fixedTop)) {
        const int height = GetAttributeString(row, QStringLiteral("RowHeight")).toInt();
        m_headerRows.push_back({height, GridDocument::values(GetAttributeString(row, QStringLiteral("Fld")))});
    }
    AddFormulaColumns(root, m_settings.formulas);
    // Whatever else the section shows of these data has the computed columns too.
    if (!formulaColumnCodes(m_settings.formulas).isEmpty() && Callbacks.section.SetSheetXmlString)
        Callbacks.section.SetSheetXmlString(xmlDeclaration() + root.toXml());
    // Runs after the document was handed to the section, so that copy has the computed columns but
    // nothing of what is done here.
    PrepareRowAttributes(root);
}

TKorDBIsamTable::Pointer tSchedaDbGrid::CreaTabella(const tSchedaDomDocument &Xml) const
{
    const TKorDBIsamTable::Pointer table = TKorDBIsamTable::make();
    // The function takes copies of the callbacks and the section instead of the grid, because a
    // table can have other owners and outlive it.
    if (Callbacks.card.SolveFormula)
        table->OnSolveFormula = [callbacks = Callbacks, section = m_place.section](const QString &formula) {
            return callbacks.card.SolveFormula(formula, section, ttText);
        };
    table->ElaboraXml(Xml,
        {.name = m_settings.tableName,
            .firstRow = int(m_headerRows.size()),
            .onDisk = true,
            .cellLimit = m_settings.maxCells,
            .font = font()});
    return table;
}

// They stay visible where the setup lists columns; a layout that was kept has them in their places already.
void tSchedaDbGrid::addAttributeColumns(TKorDBIsamTable &table, const XmlNode &root, const XmlNode &SetupNode)
{
    const QString added = AddAttributeColumns(table, attributeColumnsOf(m_settings.formulas, root, SetupNode));
    QStringList listed = entriesUntilEmpty(m_settings.columns, QLatin1Char('|'));
    if (listed.isEmpty())
        return;
    // "A|B" with "B|C" added becomes "A|B|C", so a code that is listed already keeps its place. An
    // empty list was left alone above, since adding to it would turn it into a list of the added
    // columns only.
    for (const QString &code : entriesUntilEmpty(added, QLatin1Char('|'))) {
        if (!listed.contains(code))
            listed << code;
    }
    m_settings.columns = listed.join(QLatin1Char('|'));
}

// Answers the former one.
TKorDBIsamTable::Pointer tSchedaDbGrid::takeMaster(const TKorDBIsamTable::Pointer &table)
{
    if (fTabella)
        fTabella->RemoveUserComponent(this);
    table->AddUserComponent(this);
    return std::exchange(fTabella, table);
}

void tSchedaDbGrid::showTable()
{
    const OwnChange own(*this);
    const toolkit::GridUpdate update(data());
    applyLook();
    PrepareSchedaDBGrid();
    prepareHeaderRows();
    changeOptions().headerHeight = heightOfHeader();
    // Cleared first because this runs again at each reload, and the handler from the former table
    // would otherwise stay.
    gridHandlers.cellHeight = nullptr; // asked for each cell, so only where rows differ
    if (m_shown->HasRowHeights || !m_settings.oneLine)
        gridHandlers.cellHeight = [this](
                                      int record, int column, int &height) { height = heightOfCell(record, column); };

    // "*NONE" closes all groups even where the setup wants them open. Any other saved state is
    // applied on top of the general opening or closing, so that has to come first.
    const bool allClosed = m_settings.groupState == QLatin1String("*NONE");
    if (m_settings.expanded && !allClosed)
        data().expandAll();
    else
        data().collapseAll();
    if (!m_settings.groupState.isEmpty() && !allClosed)
        applyGroupState(m_settings.groupState);
}

void tSchedaDbGrid::applyLook()
{
    constexpr int RowHeight = 18, IndicatorWidth = 14;
    QFont shown = font();
    if (!m_settings.fontName.isEmpty())
        shown.setFamily(m_settings.fontName);
    if (m_settings.fontSize > 0)
        shown.setPointSize(m_settings.fontSize);
    // Must be set before the row height is worked out below, which measures this font. Family and
    // size that the setup leaves open stay as they were.
    setFont(shown);
    if (m_settings.background) {
        QPalette colours = palette();
        colours.setColor(QPalette::Base, m_settings.background->toQColor());
        setPalette(colours);
    }

    toolkit::BandedOptions &options = changeOptions();
    options.header = m_settings.showHeader;
    options.footer = m_settings.showTotal;
    options.horizontalLines = options.verticalLines = m_settings.showGrid;
    // The height of the setup, or 18 without one, but never less than the font needs: a font 20
    // high gives at least 24.
    options.rowHeight =
        std::max(m_settings.rowHeight > 0 ? m_settings.rowHeight : RowHeight, fontMetrics().height() + 4);
    options.dragsRows = m_settings.drags;
    options.searches = true;
    options.indicatorWidth = m_settings.showHeader ? IndicatorWidth : 0;

    toolkit::GridOptions &gridOptions = changeGridOptions();
    gridOptions.sorts = m_settings.sorts;
    gridOptions.groupByBox = m_settings.showGroup;
    gridOptions.groupFooters = !m_settings.alignTotals;
}

QSize tSchedaDbGrid::CalcAutoFit() const
{
    int width = options().indicatorWidth;
    for (const int column : columns().visible())
        width += columns()[column].width;
    // Every row counts with the default height, so rows with a height of their own are not
    // reflected. An indicator of 14 and columns of 100 and 50 make a width of 164.
    return {width, data().rowCount() * defaultRowHeight() + headerHeight() + groupByBoxHeight() + footerHeight()};
}

// For the host, which prints it.
QString tSchedaDbGrid::GeneratePrintInfo()
{
    // The answer is the text that savePicture returns for the picture of this grid.
    return guarded("tSchedaDbGrid.GeneratePrintInfo", QString::fromLatin1(Generic), m_place.windowCode,
        [&] { return savePicture(*this, QStringLiteral("MAT"), PictureFormat::Jpeg); });
}
