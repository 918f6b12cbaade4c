/*
 * Lays out each text once for its font and room and serves repeats from a cache that drops the
 * least recently used. The key holds the font's place in a list, not the font itself.
 */
#include "shaped_text.h"

#include <QCache>
#include <QFontMetrics>
#include <algorithm>
#include <vector>

namespace toolkit {
namespace {

constexpr int Remembered = 5000; // several screens full
constexpr std::size_t MostFonts = 32;

struct Shape
{
    QString text;
    int font;
    int room;
    bool operator==(const Shape &) const = default;
};

std::size_t qHash(const Shape &shape, std::size_t seed)
{
    return qHashMulti(seed, shape.text, shape.font, shape.room);
}

struct Shapes
{
    QCache<Shape, QStaticText> texts{Remembered};
    std::vector<QFont> fonts;

    // Fonts compare quickly, but take long to hash.
    int placeOf(const QFont &font)
    {
        const auto known = std::find(fonts.begin(), fonts.end(), font);
        if (known != fonts.end())
            return int(known - fonts.begin());
        // Both go together: keys hold places in the list, and old ones would soon point to other
        // fonts.
        if (fonts.size() == MostFonts) {
            texts.clear();
            fonts.clear();
        }
        fonts.push_back(font);
        return int(fonts.size()) - 1;
    }
};

QStaticText shape(const QString &text, const QFont &font)
{
    QStaticText shaped(text);
    // Otherwise a text that looks like markup would be painted as rich text.
    shaped.setTextFormat(Qt::PlainText);
    shaped.prepare({}, font);
    return shaped;
}

} // namespace

QStaticText shapedText(const QString &text, const QFont &font, int room)
{
    static auto &known = *new Shapes; // fonts must not outlive the application object
    const Shape key{text, known.placeOf(font), room};
    if (const QStaticText *found = known.texts.object(key))
        return *found;
    QStaticText shaped = shape(text, font);
    // The key keeps the uncut text, so a repeat skips the measuring and cutting too.
    if (shaped.size().width() > room)
        shaped = shape(QFontMetrics(font).elidedText(text, Qt::ElideRight, room), font);
    // The cache owns this object and may delete it at a later insert, so callers get a copy.
    known.texts.insert(key, new QStaticText(shaped));
    return shaped;
}

} // namespace toolkit
