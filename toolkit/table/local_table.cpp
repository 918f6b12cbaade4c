/*
 * Runs the cursor and the edit states over records held in memory and tells listeners of each
 * step. The record in edit lives in m_edited, which cell() reads in place of the stored one until
 * post() writes it or takeBack() drops it. Moving and inserting go through leaveRecord() first, so
 * at most one record is in edit. Handlers and listeners may change the table or throw in the
 * middle of a step; that is why records are remembered by key and looked up again afterwards.
 */
#include "local_table.h"

#include "toolkit/core/call_handler.h"
#include "toolkit/core/error.h"
#include "toolkit/core/format_settings.h"
#include "toolkit/core/raise_event.h"

#include <algorithm>
#include <limits>

namespace toolkit {

LocalTable::LocalTable(QObject *parent)
    : QObject(parent)
{
}

LocalTable::~LocalTable()
{
    // With the list emptied first, listeners may remove themselves in tableGone(), and the close()
    // inside drop() finds nobody to tell.
    const std::vector<TableListener *> listeners = std::exchange(m_listeners, {});
    for (TableListener *listener : listeners)
        listener->tableGone();
    callHandler([this] { drop(); });
}

void LocalTable::open()
{
    if (m_state != State::Inactive)
        return;
    if (!exists())
        throw Error(QStringLiteral("The table has not been created"));
    readRecords();
    m_state = State::Browse;
    m_current = m_records.empty() ? -1 : 0;
    m_atEnd = m_records.empty();
    tell(&TableListener::tableReset);
}

void LocalTable::close()
{
    if (m_state == State::Inactive)
        return;
    // An edit still open is dropped here, not posted.
    browse();
    m_state = State::Inactive;
    m_records = std::vector<Record>(); // gives the memory back
    m_current = -1;
    m_atEnd = true;
    tell(&TableListener::tableReset);
}

TableField *LocalTable::findField(const QString &name) const
{
    for (const auto &field : m_fields) {
        if (field->name().compare(name, Qt::CaseInsensitive) == 0)
            return field.get();
    }
    return nullptr;
}

TableField &LocalTable::field(const QString &name) const
{
    if (TableField *found = findField(name))
        return *found;
    throw Error(QStringLiteral("The table has no field \"%1\"").arg(name));
}

QByteArrayView LocalTable::cell(int record, int field) const
{
    if (record < 0 || record >= recordCount() || field < 0 || field >= fieldCount())
        return {};
    // The view points into m_edited or the packed row, so it must not be kept across a change of
    // the record.
    if (record == m_current && isEditing())
        return m_edited[std::size_t(field)];
    return m_records[std::size_t(record)].cells.cell(field);
}

QVariant LocalTable::value(int record, int field) const
{
    if (field < 0 || field >= fieldCount())
        return {};
    const FieldType type = this->field(field).type();
    // The key lies in the record, not in its cells; a new record has key 0 and reads as null.
    if (type == FieldType::AutoIncrement)
        return keyOf(record) ? QVariant(keyOf(record)) : QVariant();
    return cellValue(type, cell(record, field));
}

QString LocalTable::text(int record, int field) const
{
    if (field < 0 || field >= fieldCount())
        return {};
    const FieldType type = this->field(field).type();
    if (type == FieldType::AutoIncrement)
        return keyOf(record) ? QString::number(keyOf(record)) : QString();
    return cellText(type, cell(record, field));
}

QString LocalTable::displayText(int record, int field) const
{
    if (field < 0 || field >= fieldCount())
        return {};
    const TableField &shown = this->field(field);
    const QByteArrayView bytes = cell(record, field);
    if (shown.type() == FieldType::Float && !bytes.isEmpty() && !shown.display.format.isEmpty())
        return formatNumber(shown.display.format, cellNumber(shown.type(), bytes));
    return text(record, field);
}

double LocalTable::number(int record, int field) const
{
    if (field < 0 || field >= fieldCount())
        return std::numeric_limits<double>::quiet_NaN();
    const FieldType type = this->field(field).type();
    if (type == FieldType::AutoIncrement && keyOf(record))
        return double(keyOf(record));
    return cellNumber(type, cell(record, field));
}

int LocalTable::findRecord(const QString &fieldName, const QVariant &value) const
{
    const TableField &field = this->field(fieldName);
    if (field.type() == FieldType::AutoIncrement)
        return recordOfKey(value.toLongLong());
    // Bytes are compared, so texts match by exact case, and a null value finds the first empty
    // cell.
    const QByteArray wanted = cellOf(field.type(), value);
    for (int record = 0; record < recordCount(); ++record) {
        if (cell(record, field.index()) == wanted)
            return record;
    }
    return -1;
}

void LocalTable::moveTo(int record, TableListener *mover)
{
    if (record < 0 || record >= recordCount())
        return;
    // Cleared even when the cursor already stands there: after a move beyond the end, going to the
    // last record ends that state.
    m_atEnd = false;
    if (record == m_current)
        return;

    // Leaving the old record runs handlers that may remove others, so the target is found again by
    // its key.
    const qint64 key = keyOf(record);
    tell([record](TableListener &listener) { listener.cursorMoving(record); }, mover);
    leaveRecord();
    record = recordOfKey(key);
    if (record < 0 || record == m_current)
        return;

    const qint64 before = bookmark();
    m_current = record;
    const QPointer<LocalTable> self(this);
    try {
        tell(&TableListener::cursorMoved, mover);
    } catch (const SilentAbort &) {
        // The abort also comes when a listener has destroyed the table; then no member may be
        // touched.
        if (isAlive(self) && recordOfKey(before) >= 0) {
            m_current = recordOfKey(before);
            callHandler([&] { tell(&TableListener::cursorMoved, mover); });
        }
        throw;
    }
}

int LocalTable::moveBy(int records)
{
    const int before = m_current;
    const int wanted = m_current + records;
    moveTo(std::clamp(wanted, 0, std::max(0, recordCount() - 1)));
    // Set after moveTo(), which clears it. With 5 records and the cursor at 3, moveBy(4) wants 7,
    // stops at 4, sets the flag and answers 1.
    m_atEnd = wanted >= recordCount();
    return m_current - before;
}

bool LocalTable::locate(const QString &field, const QVariant &value)
{
    const int record = findRecord(field, value);
    // A record not found is -1, which moveTo() ignores, so the cursor stays.
    moveTo(record);
    return record >= 0;
}

void LocalTable::goToBookmark(qint64 bookmark)
{
    moveTo(recordOfKey(bookmark));
}

void LocalTable::insert()
{
    requireOpen();
    leaveRecord();
    raiseEvent(this, events.beforeInsert, *this);
    // Once more, because the beforeInsert handler may have begun an edit of its own.
    leaveRecord();

    const int before = m_current;
    // Kept as a key, since places may shift before takeBack() returns there.
    m_beforeInsert = bookmark();
    // The new record has to be the last one: recordOfKey() leaves out just that place while
    // inserting.
    m_records.emplace_back();
    m_current = recordCount() - 1;
    m_atEnd = false;
    m_edited.assign(m_fields.size(), {});
    m_state = State::Insert;
    tell([record = m_current, before](TableListener &listener) { listener.recordInserted(record, before); });
    m_modified = false; // what the listeners filled in does not count as the user's work
    // What this handler writes does count as modified, so a record filled in here is posted on
    // leaving.
    raiseEvent(this, events.afterInsert, *this);
}

void LocalTable::edit()
{
    requireOpen();
    if (isEditing())
        return;
    if (m_current < 0)
        throw Error(QStringLiteral("There is no record to edit"));
    // A copy, so that cancelling only has to throw it away.
    m_edited = storedCells(m_current);
    m_modified = false;
    m_state = State::Edit;
}

void LocalTable::post()
{
    if (!isEditing())
        return;
    tell(&TableListener::collectInput);
    raiseEvent(this, events.beforePost, *this);
    // The beforePost handler may have posted or cancelled the record itself.
    if (!isEditing())
        return;
    // Written before browse(), which empties m_edited; if writing throws, the record is still in
    // edit with its values.
    writeRecord(m_current, m_edited);
    browse();

    // Listeners hear of it last: a handler still finds the new record at the place where the user filled it in.
    const auto tellPosted = [this, key = bookmark()] {
        if (const int record = recordOfKey(key); record >= 0)
            tell([record](TableListener &listener) { listener.recordPosted(record); });
    };
    const QPointer<LocalTable> self(this);
    try {
        raiseEvent(this, events.afterPost, *this);
    } catch (...) {
        // The record is already stored when the handler throws, so listeners must hear of it all
        // the same.
        if (isAlive(self))
            tellPosted();
        throw;
    }
    tellPosted();
}

void LocalTable::cancel()
{
    if (!isEditing())
        return;
    raiseEvent(this, events.beforeCancel, *this);
    takeBack();
    raiseEvent(this, events.afterCancel, *this);
}

void LocalTable::remove()
{
    requireOpen();
    // A new record has no row to delete yet; it is only taken back.
    if (m_state == State::Insert)
        return cancel();
    // The key is taken before the handler runs, so the same record goes even if the handler moves
    // the cursor.
    const qint64 key = bookmark();
    if (!key)
        return;
    raiseEvent(this, events.beforeDelete, *this);
    removeRecord(key);
    raiseEvent(this, events.afterDelete, *this);
}

void LocalTable::finishEditing()
{
    if (!isEditing())
        return;
    // Has to come before the test: what was typed but not yet handed over may be the only change.
    tell(&TableListener::collectInput);
    if (m_modified)
        post();
    else
        cancel();
}

// Before the cursor goes elsewhere. An afterCancel handler may have begun the next new record at once: untouched,
// that one goes without a word, or the user could never get out of it.
void LocalTable::leaveRecord()
{
    finishEditing();
    if (m_state == State::Insert && !m_modified)
        takeBack();
    // Handlers have left another edit open, so the move or insertion that wanted to leave is
    // called off.
    if (isEditing())
        throw SilentAbort();
}

void LocalTable::takeBack()
{
    if (!isEditing())
        return;
    const int record = m_current;
    if (m_state == State::Insert) {
        // Looked up before browse(): in the Insert state the search skips the last record, whose
        // key 0 would break the ascending order, as in 3, 7, 0.
        const int before = recordOfKey(m_beforeInsert);
        browse();
        if (before >= 0)
            m_current = before;
        eraseRecord(record);
    } else {
        browse();
        tell([record](TableListener &listener) { listener.recordEdited(record); });
    }
}

void LocalTable::browse()
{
    m_state = State::Browse;
    m_edited.clear();
    m_modified = false;
}

void LocalTable::eraseRecord(int record)
{
    m_records.erase(m_records.begin() + record);
    // Of 5 records with the cursor at 4, removing 2 leaves it at 3, on the same record. Removing
    // the current one puts it on the next, or on the new last one; -1 when none is left.
    if (m_current > record || m_current == recordCount())
        --m_current;
    m_atEnd = m_records.empty();
    tell([record](TableListener &listener) { listener.recordRemoved(record); });
}

void LocalTable::setCell(int field, const QByteArray &cell)
{
    if (!isEditing())
        throw Error(QStringLiteral("The record is not being edited"));
    m_edited[std::size_t(field)] = cell;
    m_modified = true;
    tell([record = m_current](TableListener &listener) { listener.recordEdited(record); });
}

void LocalTable::requireOpen() const
{
    if (m_state == State::Inactive)
        throw Error(QStringLiteral("The table is not open"));
}

qint64 LocalTable::keyOf(int record) const
{
    return record >= 0 && record < recordCount() ? m_records[std::size_t(record)].key : 0;
}

int LocalTable::recordOfKey(qint64 key) const
{
    if (key <= 0)
        return -1;
    // Without a field order, keys ascend, since rows are read by rowid and new ones are added at
    // the end; that allows a binary search. Any other order needs a scan.
    const auto end = m_records.end() - (m_state == State::Insert ? 1 : 0);
    const auto found = m_order.isEmpty()
        ? std::lower_bound(m_records.begin(), end, key, [](const Record &record, qint64 k) { return record.key < k; })
        : std::find_if(m_records.begin(), end, [key](const Record &record) { return record.key == key; });
    // The binary search stops at the first key not below the wanted one: in 3, 7, 9 a search for 5
    // stops at 7, which is no match.
    return found != end && found->key == key ? int(found - m_records.begin()) : -1;
}

std::vector<QByteArray> LocalTable::storedCells(int record) const
{
    std::vector<QByteArray> cells;
    for (int i = 0; i < fieldCount(); ++i)
        cells.push_back(m_records[std::size_t(record)].cells.cell(i).toByteArray());
    return cells;
}

void LocalTable::enableControls()
{
    // Only the outermost call tells, and only if something was held back; a call too many does
    // nothing.
    if (m_controlsOff == 0 || --m_controlsOff > 0 || !m_untold)
        return;
    m_untold = false;
    tell(&TableListener::tableReset);
}

void LocalTable::tell(const std::function<void(TableListener &)> &notice, TableListener *except)
{
    // This holds back collectInput() and cursorMoving() too, so while controls are off no listener
    // adds input or stops a move.
    if (m_controlsOff) {
        m_untold = true;
        return;
    }
    const QPointer<LocalTable> self(this);
    // A copy, because listeners may add or remove themselves while being told.
    const std::vector<TableListener *> listeners = m_listeners;
    for (TableListener *listener : listeners) {
        // What an earlier one did may have taken this one away.
        if (listener == except || std::find(m_listeners.begin(), m_listeners.end(), listener) == m_listeners.end())
            continue;
        notice(*listener);
        // A listener may destroy the table; the abort keeps the callers from going on with it.
        if (!isAlive(self))
            throw SilentAbort();
    }
}

void LocalTable::addListener(TableListener *listener)
{
    m_listeners.push_back(listener);
}

void LocalTable::removeListener(TableListener *listener)
{
    std::erase(m_listeners, listener);
}

ControlsOff::~ControlsOff()
{
    // The table may have been destroyed within the block.
    if (isAlive(m_table))
        callHandler([this] { m_table->enableControls(); });
}

} // namespace toolkit
