/*
 * Writes numbers by masks and makes such masks from the host's edit words. UI_FormatNum() brings
 * the mask to "," and ".", lets formatNumber() write the number with the user's separators and
 * then pads both parts to the width of the mask. For edit words the quotes go first, then "." and
 * "," change places, signs become blanks, and digit places become "#" as far as the field's
 * decimals allow.
 */
#include "number_masks.h"

#include "numbers.h"
#include "toolkit/core/format_settings.h"

#include <algorithm>

using toolkit::FormatSettings;

namespace {

// Masks for formatNumber have "," and "." whatever the locale.
QString withPlainSeparators(const QString &mask, const FormatSettings &settings)
{
    QString result = mask;
    // One pass, because the separators may be swapped: "#.###,00" becomes "#,###.00", while two
    // replacements in turn would mix them up.
    for (QChar &c : result) {
        if (c == settings.thousandsSeparator)
            c = u',';
        else if (c == settings.decimalSeparator)
            c = u'.';
    }
    return result;
}

// The last characters of the number and of the mask's whole part stand below each other.
QString withoutUnmaskedSeparators(const QString &whole, const QString &maskWhole, QChar separator)
{
    // Negative when the number is wider than its mask; places left of the mask count as unmasked.
    // "1,234,567" over "####,###" has shift -1 and gives "1234,567".
    const qsizetype shift = maskWhole.size() - whole.size();
    QString result;
    for (qsizetype at = 0; at < whole.size(); ++at) {
        const bool masked = at + shift >= 0 && maskWhole.at(at + shift) == u',';
        if (whole.at(at) != separator || masked)
            result += whole.at(at);
    }
    return result;
}

// Signs and "CR" of negative numbers keep their places as blanks in front.
QString withoutSigns(QString word)
{
    if (word.endsWith(u'-'))
        word = u' ' + word.chopped(1);
    if (word.startsWith(u'-'))
        word[0] = u' ';
    if (word.startsWith(QLatin1String("CR")))
        word.replace(0, 2, QStringLiteral("  "));
    if (word.endsWith(QLatin1String("CR")))
        word = QStringLiteral("  ") + word.chopped(2);
    return word;
}

QString editWordWithoutQuotes(const QString &editWord)
{
    // A word of one character is empty after mid(1), so nothing more may be chopped from it.
    return withoutSigns(UI_SwapSeparators(editWord.mid(1).chopped(editWord.size() > 1 ? 1 : 0)));
}

QString digitPlaces(int count)
{
    return QString(std::max(count, 0), u'#');
}

QString maskOfLength(const QString &length, const QString &decimals)
{
    // The length includes the decimals: "7" and "2" give "#####.##". A text that is no number
    // counts as 0.
    const QString whole = digitPlaces(length.toInt() - decimals.toInt());
    return decimals.toInt() > 0 ? whole + u'.' + digitPlaces(decimals.toInt()) : whole;
}

} // namespace

QString UI_FormatNum(const QString &mask, MaskSeparators separators, double value)
{
    const FormatSettings &settings = FormatSettings::current();
    const QString plainMask = withPlainSeparators(mask, settings);
    // Without a decimal separator this is -1, and left(-1) gives the entire text: the mask is all
    // whole part. The same holds for the number's text below.
    const qsizetype maskPoint = plainMask.indexOf(u'.');
    const QString maskWhole = plainMask.left(maskPoint);

    const QString text = formatNumber(plainMask, value, settings);
    const qsizetype point = text.indexOf(settings.decimalSeparator);
    QString whole = text.left(point).rightJustified(maskWhole.size());
    if (separators == MaskSeparators::WhereMasked)
        whole = withoutUnmaskedSeparators(whole, maskWhole, settings.thousandsSeparator);
    if (maskPoint < 0)
        return whole;
    const QString decimals = point < 0 ? QString() : text.mid(point + 1);
    // Fills up decimals that the formatted text lacks: "5" with two decimals in the mask ends with
    // "00".
    return whole + settings.decimalSeparator + decimals.leftJustified(plainMask.size() - maskPoint - 1, u'0');
}

// With decimals "2", "'   .   . 0 ,  -'" becomes "####,###,###.##": the sign's place moves to the
// front and is a digit place like the other blanks.
QString UI_EditWordToMask(const QString &editWord, const QString &length, const QString &decimals)
{
    QString word = editWordWithoutQuotes(editWord);
    if (word.isEmpty())
        return maskOfLength(length, decimals);
    // Without decimals the blanks stay blanks, and only "0" becomes "#".
    if (!decimals.isEmpty())
        word.replace(u' ', u'#');
    return word.replace(u'0', u'#');
}

QString UI_EditWordToMaskDec(const QString &editWord, const QString &length, const QString &decimals)
{
    // Without decimals "0" stays too, and an empty word gives an empty mask instead of one made
    // from the length.
    return decimals.isEmpty() ? editWordWithoutQuotes(editWord) : UI_EditWordToMask(editWord, length, decimals);
}
