// Tables that a document relates to its own: their columns stand beside those that lead to them. And which of all its
// tables a grid shows.
#include "common/card/io_modes.h"
#include "common/log/guarded.h"
#include "common/menu/tray_menu_item.h"
#include "common/text/translated_texts.h"
#include "common/xml/xml_attributes.h"
#include "db_grid.h"
#include "own_change.h"

#include <QScopedValueRollback>

// Loads each named table of the document, offers them in the menu and returns the master joined
// with them. A null result means that the document has no related tables.
TKorDBIsamTable::Pointer tSchedaDbGrid::CreateSecondaryTables(const tSchedaDomDocument &Xml)
{
    return guarded("tSchedaDBGrid.CreateSecondaryTables", QStringLiteral("Generico"), m_place.windowCode,
        [&]() -> TKorDBIsamTable::Pointer {
            QStringList names;
            for (const XmlNode &node :
                Xml.root().child(QStringLiteral("Tabelle")).elements(QStringLiteral("Tabella"))) {
                const QString name = GetAttributeString(node, QStringLiteral("Name"));
                if (name.isEmpty())
                    continue;
                const TKorDBIsamTable::Pointer table = TKorDBIsamTable::make();
                table->ElaboraXml(
                    Xml, {.start = node, .onDisk = true, .cellLimit = m_settings.maxCells, .font = font()});
                m_related.push_back(table);
                // names and m_related grow together: the place in both is the number that the menu
                // entry carries.
                names << name;
            }
            if (m_related.empty())
                return nullptr;
            offerTables(names);
            return TKorDBIsamTable::joined(*fTabella, m_related, names);
        });
}

// The section puts them into its menu.
void tSchedaDbGrid::offerTables(const QStringList &names)
{
    if (!Callbacks.section.AddRelatedTablesItems)
        return;
    const auto menu = std::make_shared<TTrayMenuItem>(
        translatedTexts().GetStringByNameDef(QStringLiteral("DLP.0126"), QStringLiteral("Tabelle correlate")));
    const auto add = [&](const QString &caption, int table) {
        const auto entry = menu->add<TTrayMenuItem>(caption);
        entry->tag = table;
        // The menu can outlive the grid, so the entry holds a QPointer and asks whether the grid
        // is alive before it calls.
        entry->onClick = [grid = QPointer<tSchedaDbGrid>(this)](const toolkit::MenuItem &item) {
            if (toolkit::isAlive(grid))
                grid->DBGridProcessChangeTable(item.tag);
        };
    };
    // DefaultTable and MasterTable share the tag with the places from 0 up and must stay apart
    // from them.
    add(QStringLiteral("Default"), DefaultTable);
    menu->addSeparator();
    add(QStringLiteral("Master"), MasterTable);
    for (int i = 0; i < names.size(); ++i)
        add(names.at(i), i);
    Callbacks.section.AddRelatedTablesItems(*menu);
}

void tSchedaDbGrid::DBGridProcessChangeTable(int Idx)
{
    guarded("tSchedaDBGrid.DBGridChangeTable", QStringLiteral("Generico"), m_place.windowCode, [&] {
        // With two related tables 0 and 1 are valid, and 2 is ignored.
        if (Idx >= int(m_related.size()))
            return; // of a menu that is older than the data
        // The layout is not carried over, since another table can have other columns; the settings
        // apply.
        showOther(Idx == DefaultTable ? m_default : Idx == MasterTable ? fTabella : m_related[size_t(Idx)], false);
        SetDbGridFocusedNode();
    });
}

// Another component of the shared table has brought new data for all.
void tSchedaDbGrid::SwitchTable(const TKorDBIsamTable::Pointer &table, bool newColumns)
{
    if (!toolkit::isAlive(this))
        return; // its card is closing
    guarded("tSchedaDbGrid.UpdateOwners", QStringLiteral("Generico"), m_place.windowCode, [&] {
        // Holds the former master until the new table is shown.
        const TKorDBIsamTable::Pointer before = takeMaster(table);
        // The related tables belonged to the old data, so the default is now the new table by
        // itself.
        m_related.clear();
        m_default = table;
        showOther(table, !newColumns);
    });
}

// Puts another table on the screen. With keepsLayout the present look takes the place of the
// settings while showTable() runs; afterwards the settings are as before.
void tSchedaDbGrid::showOther(const TKorDBIsamTable::Pointer &table, bool keepsLayout)
{
    // Declared first and so released last: the change counts as the grid's own until the settings
    // are back.
    const OwnChange own(*this);
    // A reference to the base part, so the rollback touches the layout and leaves the other
    // settings alone.
    GridLayout &layout = m_settings;
    // Layout and open groups are read from the grid as it stands, so both must come before the
    // table changes.
    const QScopedValueRollback<GridLayout> shownLayout(layout, keepsLayout ? currentLayout() : layout);
    // groupState is no member of GridLayout and needs a rollback of its own.
    const QScopedValueRollback<QString> openGroups(
        m_settings.groupState, keepsLayout ? groupState() : m_settings.groupState);
    clearMarks();
    closeLongText();
    // data() gets a bare pointer, so m_shown must own the new table, and the old one must live
    // until setTable() has let go of it.
    const TKorDBIsamTable::Pointer before = std::exchange(m_shown, table);
    data().setTable(table.get());
    showTable();
}
