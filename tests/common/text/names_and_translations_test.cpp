/*
 * Turns special characters in names into markers and back, looks up translated texts with
 * defaults, and escapes line breaks for XML. The marker characters come from the shared encoding
 * info, so a changed one must be reset.
 */
#include "common/text/encoding_info.h"
#include "common/text/name_markers.h"
#include "common/text/translated_texts.h"
#include "common/text/xml_escapes.h"

#include <gtest/gtest.h>

namespace {

TEST(NameMarkers, GoThereAndBack)
{
    const QString name = "A-B/C\\D*E@F#G£H§I$";
    const QString encoded = UI_EncodeSpecialChars(name);
    EXPECT_EQ(encoded.toStdString(), "A_UIM_B_UIB_C_UIS_D_UIA_E_UIC_F_UIN_G_UIL_H_UIP_I_UID_");
    EXPECT_EQ(UI_DecodeSpecialChars(encoded), name);

    // Across any length at which somebody might cut a long text.
    const QString longName = QString(997, 'x') + "-" + QString(995, '_') + "-";
    // The first marker takes places 997 to 1001 and the second 1997 to 2001, so they lie across
    // 1000 and 2000.
    EXPECT_EQ(UI_DecodeSpecialChars(UI_EncodeSpecialChars(longName)), longName);

    // Blanks are dropped and é becomes a bare underscore, so this encoding cannot be undone.
    EXPECT_EQ(UI_EncodeIdentifier("a b(c).d"), "ab_UIPA_c_UIPC__UIPU_d");
    EXPECT_EQ(UI_EncodeIdentifier("perché"), "perch_");
}

TEST(NameMarkers, FollowTheCharactersOfTheLanguage)
{
    tEncInfo info;
    info.Lira = u'¥';
    // A null character switches its marker off: the dollar stays as it is and _UID_ is not
    // decoded.
    info.Dollaro = QChar();
    setEncodingInfo(info);
    EXPECT_EQ(UI_EncodeSpecialChars("¥$£"), "_UIL_$£");
    EXPECT_EQ(UI_DecodeSpecialChars("_UIL__UID_"), "¥_UID_");
    setEncodingInfo({});
}

TEST(TranslatedTexts, DefaultsStandForMissingAndEmptyTexts)
{
    TNamedStringList texts;
    texts.add("DLP.0354", "one&#xA;two&#x9;&#xD;&#xA;");
    texts.add("DLP.0026", "");
    texts.add("dlp.0354", "later");
    // Names match in any case and the first one added wins. This call also turns the escapes into
    // real line breaks, while GetStringByName below returns the stored text.
    EXPECT_EQ(texts.GetStringByNameDef("dlp.0354", "default"), "one\r\ntwo\t\r\n");
    EXPECT_EQ(texts.GetStringByName("DLP.0354"), "one&#xA;two&#x9;&#xD;&#xA;");
    EXPECT_EQ(texts.GetStringByNameDef("DLP.0026", "default"), "default");
    EXPECT_EQ(texts.GetStringByNameDef("LAB.0001", "default"), "default");
    EXPECT_EQ(texts.GetStringByName("LAB.0001"), "");
}

TEST(XmlEscapes, EveryLineBreakIsOne)
{
    EXPECT_EQ(UI_XmlEscape("a\r\nb\nc\rd\te"), "a&#xD;&#xA;b&#xD;&#xA;c&#xD;&#xA;d&#x9;e");
    // Escapes other than those of line breaks and tabs stay untouched.
    EXPECT_EQ(UI_XmlUnescape("a&#xD;&#xA;b&#xA;c&#xD;d&#x9;&#65;"), "a\r\nb\r\nc\r\nd\t&#65;");
}

} // namespace
