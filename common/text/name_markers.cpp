/*
 * Replaces special characters in names by markers and turns the markers back. Encoding and
 * decoding share the table of markers(), which is put together anew from encodingInfo() at each
 * call, so both follow the national characters set at that moment. UI_EncodeIdentifier() builds on
 * the encoding but goes further and cannot be undone.
 */
#include "name_markers.h"

#include "encoding_info.h"

#include <algorithm>
#include <array>

namespace {

struct Marker
{
    QChar character; // null: not in use in this language
    QLatin1String text;
};

// In the order in which texts are encoded.
std::array<Marker, 9> markers()
{
    const tEncInfo &info = encodingInfo();
    return {{
        {info.Lira, QLatin1String("_UIL_")},
        {info.Para, QLatin1String("_UIP_")},
        {info.Dollaro, QLatin1String("_UID_")},
        {u'@', QLatin1String("_UIC_")},
        {u'#', QLatin1String("_UIN_")},
        {u'/', QLatin1String("_UIB_")},
        {u'\\', QLatin1String("_UIS_")},
        {u'-', QLatin1String("_UIM_")},
        {u'*', QLatin1String("_UIA_")},
    }};
}

// ASCII only: an accented letter is not plain, and UI_EncodeIdentifier() makes "_" of it unless a
// marker stands for it.
bool isPlain(QChar c)
{
    return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || (c >= u'0' && c <= u'9') || c == u'_';
}

} // namespace

QString UI_EncodeSpecialChars(const QString &text)
{
    // Nearly all names are plain, and every access to an attribute comes through here.
    if (std::all_of(text.begin(), text.end(), isPlain))
        return text;
    QString result = text;
    for (const Marker &marker : markers()) {
        if (!marker.character.isNull())
            result.replace(marker.character, marker.text);
    }
    return result;
}

QString UI_DecodeSpecialChars(const QString &text)
{
    // Spares names without markers the passes over the text.
    if (!text.contains(QLatin1String("_UI")))
        return text;
    QString result = text;
    const auto decode = [&result](const Marker &marker) {
        if (!marker.character.isNull())
            result.replace(marker.text, QString(marker.character));
    };
    const auto all = markers();
    constexpr int at = 3; // "@" comes last
    for (int i = 0; i < int(all.size()); ++i) {
        if (i != at)
            decode(all[i]);
    }
    // The order matters where two markers share a "_": "_UIC_UIM_" becomes "_UIC-", because
    // "_UIM_" has been replaced before.
    decode(all[at]);
    return result;
}

// "A (B)" becomes "A_UIPA_B_UIPC_". UI_DecodeSpecialChars() does not know the markers added here,
// and since blanks vanish, "A B" and "AB" give the same name.
QString UI_EncodeIdentifier(const QString &text)
{
    QString result = UI_EncodeSpecialChars(text);
    result.replace(u'(', QLatin1String("_UIPA_"));
    result.replace(u')', QLatin1String("_UIPC_"));
    result.replace(u'.', QLatin1String("_UIPU_"));
    result.replace(u'|', QLatin1String("_UIPI_"));
    result.remove(u' ');
    std::replace_if(
        result.begin(), result.end(), [](QChar c) { return !isPlain(c); }, QChar(u'_'));
    return result;
}
