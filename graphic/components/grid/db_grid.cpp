#include "db_grid.h"

#include "common/card/init_datas.h"
#include "common/card/io_modes.h"
#include "common/images/picture_file.h"
#include "common/log/guarded.h"
#include "common/text/translated_texts.h"
#include "common/xml/xml_attributes.h"
#include "data/column_code.h"
#include "data/formula_columns.h"
#include "data/grid_document.h"
#include "own_change.h"
#include "row_attributes.h"

#include <QPixmap>

namespace {

constexpr auto Generic = "Generico";

QString text(const char *code, const char *defaultText)
{
    return translatedTexts().GetStringByNameDef(QString::fromLatin1(code), QString::fromUtf8(defaultText));
}

// Whether a document has the columns of the present table, in their order and as visible as they are.
bool MatchColumns(const XmlNode &root, const TKorDBIsamTable &table)
{
    QList<XmlNode> columns = GridDocument(root).columns();
    columns.removeIf([](const XmlNode &column) { return GridDocument::isAttributeColumn(column); });
    if (columns.size() != qsizetype(table.columns().size()))
        return false;
    for (qsizetype i = 0; i < columns.size(); ++i) {
        const tColumnInfo &present = *table.columns()[size_t(i)];
        if (present.fCod != fieldNameOf(GetAttributeString(columns[i], QStringLiteral("Cod")))
            || UI_IsVisibleIO(present.fIO) != UI_IsVisibleIO(GetAttributeString(columns[i], QStringLiteral("IO"))))
            return false;
    }
    return true;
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
    // The table goes with its last owner, and tells its listeners so: by then this is no grid any more.
    data().setTable(nullptr);
}

void tSchedaDbGrid::Setup(const XmlNode &node)
{
    if (m_settings.keepSetup)
        static_cast<GridLayout &>(m_settings) = currentLayout();
    else
        gridSetupReader().read(m_settings, node, Callbacks.section.GetAttributeWithFormula);
}

void tSchedaDbGrid::ElaboraXml(const ComponentPlace &place, const tSchedaDomDocument &Xml, const XmlNode &SetupNode)
{
    m_place = place;
    guarded("tSchedaDBGrid.ElaboraXml", QString::fromLatin1(Generic), m_place.windowCode, [&] {
        Setup(SetupNode);
        buildTable(Xml, SetupNode);
        showTable(SetupNode);
        SetDbGridFocusedNode();
    });
}

void tSchedaDbGrid::ReloadProcedure(const tSchedaDomDocument &Xml, const XmlNode &SetupNode)
{
    guarded("tSchedaDBGrid.DBGridReloadProcedure", QString::fromLatin1(Generic), m_place.windowCode, [&] {
        const bool sameColumns = fTabella && MatchColumns(Xml.root(), *fTabella);
        const Position before = position();
        const QString groups = m_settings.keepSetup ? groupState() : QString();
        XmlNode setup = SetupNode;
        if (!sameColumns || !setup)
            setup = Callbacks.section.GetCurrentSetupNode();
        Setup(setup);
        if (!groups.isEmpty())
            m_settings.groupState = groups;
        buildTable(Xml, setup);
        showTable(SetupNode);
        if (sameColumns)
            focusAfterReload(before);
        else
            SetDbGridFocusedNode();
    });
}

void tSchedaDbGrid::buildTable(const tSchedaDomDocument &Xml, const XmlNode &SetupNode)
{
    const XmlNode root = Xml.root();
    m_headerRows.clear();
    for (const XmlNode &row : GridDocument(root).rows().mid(0, m_settings.fixedTop))
        m_headerRows.push_back(GridDocument::values(GetAttributeString(row, QStringLiteral("Fld"))));
    AddFormulaColumns(root, m_settings.formulas);
    PrepareRowAttributes(root);

    TKorDBIsamTable::Pointer table;
    if (!m_settings.tableName.isEmpty() && !fTabella)
        table = TKorDBIsamTable::find(m_settings.tableName);
    if (!table) {
        table = TKorDBIsamTable::make();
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
    }
    const QString added = AddAttributeColumns(*table, attributeColumnsOf(m_settings.formulas, root, SetupNode));
    if (!m_settings.columns.isEmpty() && !added.isEmpty())
        m_settings.columns += QLatin1Char('|') + added.chopped(1);

    // The old tables live on until the grid shows the new one.
    const OwnChange own(*this);
    clearMarks();
    const TKorDBIsamTable::Pointer before = std::exchange(fTabella, table);
    const TKorDBIsamTable::Pointer shownBefore = std::exchange(m_shown, table);
    const auto relatedBefore = std::exchange(m_related, {});
    if (root.child(QStringLiteral("Tabelle"))) {
        if (const TKorDBIsamTable::Pointer joined = CreateSecondaryTables(Xml))
            m_shown = joined;
    }
    data().setTable(m_shown.get());
}

void tSchedaDbGrid::showTable(const XmlNode &)
{
    const OwnChange own(*this);
    const toolkit::GridUpdate update(data());
    if (m_place.styles) {
        m_styles.setStyles(m_place.styles);
    } else {
        m_ownStyles.AddDefaultStyles();
        m_ownStyles.LoadFromXmlNode(globalStylesNode());
        m_styles.setStyles(&m_ownStyles);
    }
    applyLook();
    PrepareSchedaDBGrid();
    changeOptions().headerHeight = heightOfHeader();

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
    constexpr int RowHeight = 18;
    QFont shown = font();
    if (!m_settings.fontName.isEmpty())
        shown.setFamily(m_settings.fontName);
    if (m_settings.fontSize > 0)
        shown.setPointSize(m_settings.fontSize);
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
    options.rowHeight =
        std::max(m_settings.rowHeight > 0 ? m_settings.rowHeight : RowHeight, fontMetrics().height() + 4);
    options.dragsRows = m_settings.drags;
    options.searches = true;

    toolkit::GridOptions &gridOptions = changeGridOptions();
    gridOptions.sorts = m_settings.sorts;
    gridOptions.groupByBox = m_settings.showGroup;
    gridOptions.groupFooters = !m_settings.alignTotals;
}

QSize tSchedaDbGrid::CalcAutoFit() const
{
    int width = 0;
    for (const int column : columns().visible())
        width += columns()[column].width;
    return {width, data().rowCount() * defaultRowHeight() + headerHeight() + groupByBoxHeight() + footerHeight()};
}

// For the host, which prints it.
QString tSchedaDbGrid::GeneratePrintInfo()
{
    return guarded("tSchedaDbGrid.GeneratePrintInfo", QString::fromLatin1(Generic), m_place.windowCode, [&] {
        return savePicture(*this, QStringLiteral("MAT"), PictureFormat::Jpeg);
    });
}
