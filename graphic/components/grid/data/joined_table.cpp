/*
 * Builds one table out of a master and its related tables. Walking the master's columns, it
 * collects the column descriptions and, in step with them, the fields and conditions from which
 * createJoined makes the records. The display is set up after that, since it needs the fields to
 * exist.
 */
#include "common/card/io_modes.h"
#include "kor_dbisam_table.h"

#include <algorithm>

namespace {

bool isMatched(const tRelation &relation, const QString &field)
{
    return std::any_of(relation.fRel.begin(), relation.fRel.end(),
        [&field](const tRelation::Match &match) { return match.field.compare(field, Qt::CaseInsensitive) == 0; });
}

} // namespace

// All records of the master with its visible columns, and behind each column those of the tables that it leads to.
TKorDBIsamTable::Pointer TKorDBIsamTable::joined(
    const TKorDBIsamTable &master, const std::vector<Pointer> &related, const QStringList &names)
{
    const Pointer table = make();
    QStringList masterFields{QStringLiteral("_ID"), QStringLiteral("_Cont")};
    std::vector<JoinedFields> joins;
    for (const auto &column : master.ColumnsInfo) {
        if (UI_IsVisibleIO(column->fIO)) {
            masterFields << column->fCod;
            table->ColumnsInfo.add(*column);
        }
        // Relations are followed for hidden columns too, so a key that is not shown can still
        // bring in its table.
        for (const tRelation &relation : master.Relations) {
            const qsizetype number = names.indexOf(relation.fTbl);
            // A position in names is also the position in related, so both lists must run in the
            // same order.
            if (QString(u'_' + relation.fCod) != column->fCod || number < 0)
                continue;
            const TKorDBIsamTable &other = *related[size_t(number)];
            JoinedFields join{&other, {}, {}};
            for (const tRelation::Match &match : relation.fRel) {
                // "[_ART]" gives the field "_ART"; other text is passed on as a constant.
                const bool isField = match.value.startsWith(u'[');
                join.matches.push_back({match.field, isField ? match.value.mid(1, match.value.size() - 2) : QString(),
                    isField ? QString() : match.value});
            }
            for (const auto &info : other.ColumnsInfo) {
                if (isMatched(relation, info->fCod))
                    continue;
                tColumnInfo shown = *info;
                // The prefix keeps equal codes apart: "_ART" of table 0 becomes "X0_ART", of table
                // 1 "X1_ART".
                shown.fCod = QStringLiteral("X%1").arg(number) + info->fCod;
                join.fields.emplace_back(info->fCod, shown.fCod);
                table->ColumnsInfo.add(shown);
            }
            joins.push_back(join);
        }
    }
    table->createJoined(master, masterFields, joins, master.storage());
    // Keeps the master alive as long as this table, because documentColumns() reads from it.
    table->m_master = master.shared_from_this();
    table->HasRowHeights = master.HasRowHeights;
    table->HasRiStyles = master.HasRiStyles;
    table->m_font = master.m_font;
    table->m_pictures = master.m_pictures;
    for (const Pointer &other : related)
        table->m_pictures.insert(other->m_pictures);
    table->SetupFieldsDisplay(true);
    table->showNumbers();
    table->first();
    return table;
}
