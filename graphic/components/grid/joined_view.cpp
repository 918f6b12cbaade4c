// Tables that a document relates to its own: their columns stand beside those that lead to them.
#include "common/card/io_modes.h"
#include "common/log/guarded.h"
#include "common/text/fields.h"
#include "common/xml/xml_attributes.h"
#include "db_grid.h"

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
                names << name;
            }
            return m_related.empty() ? nullptr : TKorDBIsamTable::joined(*fTabella, m_related, names);
        });
}
