// The user's place in a grid: where it begins, what the card hears of it, and how it is found again in new data.
#include "common/log/guarded.h"
#include "db_grid.h"
#include "own_change.h"

namespace {

// Places the focus in new data and tells the section about it. SetDbGridFocusedNode chooses the
// starting row from the settings; focusAfterReload goes back to a Position taken before the
// reload, or hands over to SetDbGridFocusedNode. Both move the focus within an OwnChange and call
// DBGridRowChanged after it has ended, so that several steps are heard of as one change.
// DBGridRowChanged and DBGridColChanged send their own event first and then sevOnChange.
constexpr int ColumnsInBlock = 10;

} // namespace

void tSchedaDbGrid::SetDbGridFocusedNode()
{
    guarded("tSchedaDBGrid.SetDbGridFocusedNode", QStringLiteral("Generico"), m_place.windowCode, [&] {
        if (data().rowCount() == 0)
            return;
        {
            // The block ends this OwnChange before DBGridRowChanged is called below.
            const OwnChange own(*this);
            // The first wish that can be met wins: the record of selectId, then *LAST, then a row
            // number counted from 1, else the first row. A selectRow of 5 asks for index 4; text
            // that is no number converts to 0 and ends at the first row.
            if (const int record = m_shown->recordOfKey(m_settings.selectId); m_settings.selectId > 0 && record >= 0)
                data().focusRecord(record);
            else if (m_settings.selectRow == QLatin1String("*LAST"))
                focusLastRow();
            else if (const int row = m_settings.selectRow.toInt(); row > 0)
                focusRowOfData(row - 1);
            else
                data().focusRow(0);
            if (focusedColumn() < 0)
                data().focusItem(columns().visible().value(0, -1));
            showRow(focusedRow());
        }
        // Without a wish in the settings the section hears of the starting row only if
        // GetStartFocus asks for it.
        if (m_settings.selectFirst || !m_settings.selectRow.isEmpty() || m_settings.selectId > 0
            || Callbacks.section.GetStartFocus())
            DBGridRowChanged();
    });
}

// Rows are counted as the data came, also where groups stand between them.
void tSchedaDbGrid::focusRowOfData(int row)
{
    // A number beyond the data means the last place: index 9 among 4 rows gives 3.
    if (data().groupedItems().empty())
        data().focusRow(std::min(row, data().rowCount() - 1));
    else
        data().focusRecord(std::min(row, data().recordCount() - 1));
}

// Finds the first column whose fDpy is K, or -1. Entries without column information are passed
// over.
int tSchedaDbGrid::keyColumn() const
{
    for (int column = 0; column < int(m_columns.size()); ++column) {
        if (m_columns[size_t(column)] && m_columns[size_t(column)]->fDpy == QLatin1String("K"))
            return column;
    }
    return -1;
}

// To be taken before the data are replaced. Without a key column both keys stay empty, and
// focusAfterReload goes by row numbers.
tSchedaDbGrid::Position tSchedaDbGrid::position() const
{
    Position position{topRow(), focusedRow(), data().rowCount(), {}, {}};
    if (const int column = keyColumn(); column >= 0) {
        position.key = DBGridGetFieldValue(data().focusedRecord(), column);
        position.topKey = DBGridGetFieldValue(data().row(topRow()).record, column);
    }
    return position;
}

// Back to the record of the same key, else to the same row, as far as the setup does not want another place.
void tSchedaDbGrid::focusAfterReload(const Position &before)
{
    const int key = keyColumn();
    // An empty key is not looked up, as it could match another record that has no key either.
    const int record = key < 0 || before.key.isEmpty() ? -1 : data().recordOfText(key, before.key);
    const bool isNumbered = !m_settings.selectFirst && m_settings.selectRow.toInt() > 0;
    const bool returns = m_settings.keepSetup || m_settings.keepPosition || (isNumbered && record >= 0);
    // Whoever stood on the last row under *LAST is placed anew instead of returning: on index 9 of
    // 10 rows, the user would otherwise stay there when 12 rows come back.
    const bool staysLast =
        !m_settings.keepSetup && m_settings.selectRow == QLatin1String("*LAST") && before.row == before.rowCount - 1;
    if (!returns || staysLast || data().rowCount() == 0) {
        SetDbGridFocusedNode();
        return;
    }
    {
        const OwnChange own(*this);
        if (record >= 0 && data().focusRecord(record)) {
            // The scroll position is restored by key too, so the same record stands at the top; if
            // it is gone, the old row number serves.
            const int top = data().recordOfText(key, before.topKey);
            setTopRow(top >= 0 ? data().rows().rowOf(top) : before.topRow);
        } else {
            int row = std::max(before.row, 0);
            // Moves the row by the change in the count: row 5 of 20 becomes 3 when 22 rows come
            // back, and 7 when 18 do. The result is kept between 0 and the last row.
            if (m_settings.correctsPosition)
                row = std::max(0, row + before.rowCount - data().rowCount());
            data().focusRow(std::min(row, data().rowCount() - 1));
            setTopRow(before.topRow);
        }
        if (focusedColumn() < 0)
            data().focusItem(columns().visible().value(0, -1));
        showRow(focusedRow());
    }
    // Sent even if the row number is the same, because its record may hold other values now.
    DBGridRowChanged();
}

void tSchedaDbGrid::DBGridRowChanged()
{
    guarded("tSchedaDBGrid.DBGridRowChanged", QStringLiteral("Generico"), m_place.windowCode, [&] {
        const int record = data().focusedRecord();
        // The hint is set as HTML in a pre element to keep its spacing, so signs such as < in the
        // values must be escaped.
        if (m_settings.detailHint) // its columns stand below each other
            setToolTip(record < 0 ? QStringLiteral("Nessun record selezionato")
                                  : QStringLiteral("<pre>%1</pre>").arg(detailHint(record).toHtmlEscaped()));
        const QPointer<tSchedaDbGrid> self(this);
        // Read before the first event, so that both events name the same column even if a target
        // moves the focus.
        const int column = focusedColumn();
        ProcessEvent(sevOnChangeRow, column);
        if (toolkit::isAlive(self))
            ProcessEvent(sevOnChange, column);
    });
}

void tSchedaDbGrid::DBGridColChanged()
{
    guarded("tSchedaDBGrid.DBGridColChanged", QStringLiteral("Generico"), m_place.windowCode, [&] {
        const QPointer<tSchedaDbGrid> self(this);
        const int column = focusedColumn();
        ProcessEvent(sevOnChangeCol, column);
        if (toolkit::isAlive(self))
            ProcessEvent(sevOnChange, column);
    });
}

// The record as a table of captions and values, in blocks of ten columns beside each other.
QString tSchedaDbGrid::detailHint(int record) const
{
    const QString head = QStringLiteral("Record %1:\r\n").arg(focusedRow() + 1);
    if (!m_settings.detailHintText.isEmpty())
        return head + SubstituteFieldsValue(m_settings.detailHintText, record);

    const QList<int> visible = columns().visible();
    // The first block is the longest, so it sets the number of lines: 23 visible columns give ten
    // lines, and blocks of 10, 10 and 3.
    QStringList lines(std::min<qsizetype>(visible.size(), ColumnsInBlock));
    for (qsizetype start = 0; start < visible.size(); start += ColumnsInBlock) {
        const QList<int> block = visible.mid(start, ColumnsInBlock);
        const auto caption = [this](int column) -> QString {
            return columns()[column].caption.simplified() + QLatin1Char(':');
        };
        qsizetype captionWidth = 0, lineWidth = 0;
        for (const int column : block)
            captionWidth = std::max(captionWidth, caption(column).size());
        // Measured before this block is added, so that it starts at the same place on each line,
        // three spaces after the longest one so far.
        for (const QString &line : lines)
            lineWidth = std::max(lineWidth, line.size());
        // A shorter last block lengthens only the upper lines; the others stay as they are.
        for (qsizetype i = 0; i < block.size(); ++i)
            lines[i] = lines[i].leftJustified(start > 0 ? lineWidth + 3 : 0)
                + caption(block[i]).leftJustified(captionWidth + 1) + data().displayText(record, block[i]);
    }
    qsizetype widest = 0;
    for (const QString &line : lines)
        widest = std::max(widest, line.size());
    const QString frame(widest, QLatin1Char('-'));
    return head + frame + QStringLiteral("\r\n") + lines.join(QLatin1String("\r\n")) + QStringLiteral("\r\n") + frame;
}
