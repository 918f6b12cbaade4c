#include "grid_sort.h"

#include <QHash>
#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

namespace toolkit {
namespace {

constexpr double blank = -std::numeric_limits<double>::infinity();

void orderNumbers(ColumnValues &values, const GridItems &items, int item)
{
    std::vector<std::pair<double, int>> records;
    records.reserve(std::size_t(items.recordCount()));
    for (int record = 0; record < items.recordCount(); ++record) {
        const double number = items.number(record, item);
        records.emplace_back(std::isnan(number) ? blank : number, record);
    }
    std::sort(records.begin(), records.end());

    values.places.resize(records.size());
    for (std::size_t i = 0; i < records.size(); ++i) {
        if (i == 0 || records[i].first != records[i - 1].first)
            values.samples.push_back(records[i].second);
        values.places[std::size_t(records[i].second)] = int(values.samples.size()) - 1;
    }
}

void orderByHandler(ColumnValues &values, const GridItems &items, int item)
{
    const auto compare = items.at(item).compare;
    std::vector<QString> texts;
    for (int record = 0; record < items.recordCount(); ++record)
        texts.push_back(items.dataText(record, item));
    std::vector<int> records(texts.size());
    std::iota(records.begin(), records.end(), 0);
    const auto compared = [&](int a, int b) { return compare(a, b, texts[std::size_t(a)], texts[std::size_t(b)]); };
    // Not std::sort: with a handler that contradicts itself that one runs out of its array.
    std::stable_sort(records.begin(), records.end(), [&](int a, int b) { return compared(a, b) < 0; });

    values.places.resize(records.size());
    for (std::size_t i = 0; i < records.size(); ++i) {
        if (i == 0 || compared(records[i - 1], records[i]) != 0)
            values.samples.push_back(records[i]);
        values.places[std::size_t(records[i])] = int(values.samples.size()) - 1;
    }
}

// A text on the way to its place. Those that say a number or a date come first, by what they say.
struct Candidate
{
    double number;
    QByteArray form;
    QByteArray text;
    int value;

    bool sameAs(const Candidate &other) const
    {
        return number == other.number && (std::isfinite(number) || text == other.text);
    }
    bool operator<(const Candidate &other) const
    {
        if (number != other.number)
            return number < other.number;
        const int forms = form.compare(other.form);
        return forms ? forms < 0 : text < other.text;
    }
};

void orderTexts(ColumnValues &values, const GridItems &items, int item)
{
    // Most columns repeat their values: only the different ones are read and compared.
    QHash<QByteArray, int> known;
    std::vector<int> valueOfRecord;
    std::vector<Candidate> candidates;
    std::vector<int> samples;
    for (int record = 0; record < items.recordCount(); ++record) {
        const QByteArray text = items.dataBytes(record, item);
        const auto found = known.constFind(text);
        if (found != known.constEnd()) {
            valueOfRecord.push_back(*found);
            continue;
        }
        const int value = int(candidates.size());
        known.insert(text, value);
        valueOfRecord.push_back(value);
        samples.push_back(record);
        const double number = text.isEmpty() ? blank : items.numberOf(QString::fromUtf8(text), item);
        const bool isText = std::isnan(number);
        candidates.push_back({isText ? -blank : number, isText ? sortForm(text) : QByteArray(), text, value});
    }
    std::sort(candidates.begin(), candidates.end());

    std::vector<int> placeOfValue(candidates.size());
    for (std::size_t i = 0; i < candidates.size(); ++i) {
        if (i == 0 || !candidates[i].sameAs(candidates[i - 1]))
            values.samples.push_back(samples[std::size_t(candidates[i].value)]);
        placeOfValue[std::size_t(candidates[i].value)] = int(values.samples.size()) - 1;
    }
    for (int value : valueOfRecord)
        values.places.push_back(placeOfValue[std::size_t(value)]);
}

// A counting sort by place: quick, and equal ones keep their order.
void sortByColumn(std::span<int> records, const ColumnValues &values, bool descending)
{
    const std::size_t last = values.samples.size() - 1;
    const auto slotOf = [&](int record) {
        const std::size_t place = std::size_t(values.places[std::size_t(record)]);
        return descending ? last - place : place;
    };
    std::vector<std::size_t> starts(values.samples.size() + 1);
    for (int record : records)
        ++starts[slotOf(record) + 1];
    std::partial_sum(starts.begin(), starts.end(), starts.begin());
    std::vector<int> sorted(records.size());
    for (int record : records)
        sorted[starts[slotOf(record)]++] = record;
    std::copy(sorted.begin(), sorted.end(), records.begin());
}

} // namespace

QByteArray sortForm(const QByteArray &utf8)
{
    const bool isPlain = std::all_of(utf8.begin(), utf8.end(), [](char c) { return uchar(c) < 0x80; });
    if (isPlain)
        return utf8.toLower();
    QString letters = QString::fromUtf8(utf8).normalized(QString::NormalizationForm_KD).toCaseFolded();
    letters.removeIf([](QChar c) { return c.isMark(); });
    return letters.toUtf8();
}

ColumnValues::ColumnValues(const GridItems &items, int item)
{
    if (items.at(item).compare)
        orderByHandler(*this, items, item);
    else if (items.holdsNumbers(item))
        orderNumbers(*this, items, item);
    else
        orderTexts(*this, items, item);
}

const ColumnValues &GridSort::valuesOf(const GridItems &items, int item)
{
    // While a table is loading, records come without a word.
    const auto known = m_columns.find(item);
    if (known != m_columns.end() && int(known->second.places.size()) == items.recordCount())
        return known->second;
    return m_columns.insert_or_assign(item, ColumnValues(items, item)).first->second;
}

void GridSort::sort(const GridItems &items, std::span<int> records, const std::vector<SortKey> &keys)
{
    // From the last column to the first: each sort keeps the order of the one before among equal values.
    for (auto key = keys.rbegin(); key != keys.rend(); ++key) {
        if (!records.empty())
            sortByColumn(records, valuesOf(items, key->item), key->order == SortOrder::Descending);
    }
}

} // namespace toolkit
