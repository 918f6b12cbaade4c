/*
 * Converts texts to and from the code pages of hosts with Qt's converters. Each public function
 * settles the page through pageInUse; UTF-8 goes its own way, and a page without a converter is
 * treated as Latin-1. A text that does not fit its page as a whole is encoded again, character by
 * character.
 */
#include "code_pages.h"

#include "encoding_info.h"

#include <QStringDecoder>
#include <QStringEncoder>

namespace {

constexpr int Utf8 = 65001;

// 0 leads to CpXml and, when that is 0 too, to 1252.
int pageInUse(int codePage)
{
    const int page = codePage == 0 ? encodingInfo().CpXml : codePage;
    return page == 0 ? 1252 : page;
}

QByteArray converterName(int page)
{
    const char *family = page < 874 ? "ibm-" : "windows-"; // those that are older than Windows
    return family + QByteArray::number(page);
}

// In the page, or its letter without the accent, or "?".
QByteArray encodeCharacter(const QString &character, int page)
{
    // In page 1252 "ő" fails, but it decomposes into "o" and its accent, and the "o" is taken.
    for (const QString &form : {character, character.normalized(QString::NormalizationForm_D).left(1)}) {
        QStringEncoder encoder(converterName(page).constData()); // a new one: an error would stay with it
        const QByteArray bytes = encoder.encode(form);
        if (!encoder.hasError() && !bytes.isEmpty())
            return bytes;
    }
    return "?";
}

QByteArray encodeEachCharacter(const QString &text, int page)
{
    QByteArray result;
    // The index moves on twice for a surrogate pair, whose halves can only be encoded together.
    for (qsizetype at = 0; at < text.size(); ++at) {
        const QChar c = text.at(at);
        if (c.unicode() < 128)
            result += char(c.unicode());
        else if (c.isHighSurrogate())
            result += encodeCharacter(text.mid(at++, 2), page);
        else
            result += encodeCharacter(c, page);
    }
    return result;
}

} // namespace

QString UI_CodePageToString(const QByteArray &bytes, int codePage)
{
    const int page = pageInUse(codePage);
    if (page == Utf8)
        return QString::fromUtf8(bytes);
    QStringDecoder decoder(converterName(page).constData());
    return decoder.isValid() ? QString(decoder.decode(bytes)) : QString::fromLatin1(bytes);
}

QByteArray UI_StringToCodePage(const QString &text, int codePage)
{
    const int page = pageInUse(codePage);
    if (page == Utf8)
        return text.toUtf8();
    QStringEncoder encoder(converterName(page).constData());
    if (!encoder.isValid())
        return text.toLatin1();
    // A letter followed by a separate accent becomes one character where there is one, which the
    // page is more likely to have.
    const QString composed = text.normalized(QString::NormalizationForm_C);
    const QByteArray bytes = encoder.encode(composed);
    return encoder.hasError() ? encodeEachCharacter(composed, page) : bytes;
}

QByteArray UI_StringToBytes(const QString &text, int codePage)
{
    QByteArray bytes = UI_StringToCodePage(text, codePage);
    if (pageInUse(codePage) != Utf8) {
        // Without the cast, a signed char would make "è", 0xE8 in page 1252, smaller than a blank
        // and cut it off.
        while (!bytes.isEmpty() && uchar(bytes.back()) <= ' ')
            bytes.chop(1);
    }
    return bytes;
}
