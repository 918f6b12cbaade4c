/*
 * Keeps texts in a hash under upper-case codes; adding and looking up both convert the code, so
 * its case does not matter.
 */
#include "translated_texts.h"

#include "xml_escapes.h"

void TNamedStringList::add(const QString &code, const QString &text)
{
    const QString key = code.toUpper();
    if (!m_texts.contains(key))
        m_texts.insert(key, text);
}

QString TNamedStringList::GetStringByName(const QString &code) const
{
    return m_texts.value(code.toUpper());
}

QString TNamedStringList::GetStringByNameDef(const QString &code, const QString &defaultText) const
{
    const QString text = GetStringByName(code);
    // The default is returned as given, without decoding.
    return text.isEmpty() ? defaultText : UI_XmlUnescape(text);
}

TNamedStringList &translatedTexts()
{
    static TNamedStringList texts;
    return texts;
}
