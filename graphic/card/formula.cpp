#include "common/card/host_variables.h"
#include "common/card/object_types.h"
#include "common/functions/function_groups.h"
#include "common/log/guarded.h"
#include "common/text/fields.h"
#include "common/text/references.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"

#include <QScopedValueRollback>
#include <algorithm>

namespace {

// Variables may name each other: no text is worth more than this.
constexpr int MostReplacements = 1500;
constexpr int DeepestParts = 10;
int partsBeingSolved = 0;

// "[12:30]" is a time, not a variable.
bool isVariable(const QString &text)
{
    return text.isEmpty()
        || !std::all_of(text.begin(), text.end(), [](QChar c) { return c.isDigit() || c == QLatin1Char(':'); });
}

QString escapedForXml(QString text)
{
    const std::pair<char, const char *> escapes[] = {
        {'&', "&amp;"}, {'"', "&quot;"}, {'\'', "&apos;"}, {'>', "&gt;"}, {'<', "&lt;"}};
    for (const auto &[plain, escaped] : escapes)
        text.replace(QLatin1Char(plain), QLatin1String(escaped));
    return text;
}

QString markedForHtml(const QString &text)
{
    return QStringLiteral("<i><b><font color=\"#FF0000\">") + text + QStringLiteral("</font></b></i>");
}

// "IMG:type;parameter;code" and its kind ask the host for something about an object.
QString askHost(TFrmScheda &card, const QString &reference, tSchedaTabSheet *page, tTextType type)
{
    const QString prefix = UI_ExtractString(reference, 1, QLatin1Char(':'));
    const QString rest = UI_ExtractString(reference, 2, QLatin1Char(':'), true);
    const bool isPicture = prefix == QLatin1String("IMG") || prefix == QLatin1String("FLR");
    QStringList fields = isPicture ? rest.split(QLatin1Char(';')).mid(0, 3) : entriesUntilEmpty(rest, QLatin1Char(';'));
    while (isPicture && fields.size() < 3)
        fields << QString();
    for (QString &field : fields)
        field = card.SolveFormula(field, page, type);
    QString value;
    GetMirVariable(prefix + QLatin1Char(':') + fields.join(QLatin1Char(';')), value);
    return value.trimmed();
}

ReferenceValue inserted(const QString &value, const QString &name, tTextType type)
{
    switch (type) {
    case ttXml:
        return {escapedForXml(value), ReferenceValue::InsertAndExpand};
    case ttHtml:
        // An unknown variable shows its name, which must not be looked up again.
        if (value.isEmpty())
            return {markedForHtml(QLatin1Char('[') + name + QLatin1Char(']')), ReferenceValue::Insert};
        return {markedForHtml(value), ReferenceValue::InsertAndExpand};
    default:
        return {value, ReferenceValue::InsertAndExpand};
    }
}

} // namespace

QString TFrmScheda::SolveFormula(const QString &formula, tSchedaTabSheet *page, tTextType type)
{
    if (!formula.contains(QLatin1Char('[')))
        return formula;
    return guarded("tFrmScheda.SolveFormula", QStringLiteral("Generico"), gCodFinestra, [&] {
        QStringList freeTexts;
        QString text = formula;
        UI_ProtectFreeText(freeTexts, text);

        int replacements = 0;
        text = expandReferences(text, [&](const Reference &reference) -> ReferenceValue {
            if (reference.text.contains(QLatin1Char('|')) || ++replacements > MostReplacements)
                return {{}, ReferenceValue::End};
            if (UI_IsPrefixedObject(reference.text))
                return inserted(askHost(*this, reference.text, page, type), reference.text, type);
            if (!isVariable(reference.text))
                return {{}, ReferenceValue::KeepReference};
            if (reference.text.isEmpty())
                return {};
            // A name may be put together from other variables.
            const QString name = SolveFormula(reference.name, page, ttText);
            QString value = GetVariable(name, page);
            if (reference.text.contains(QLatin1Char(':')) && value.contains(QLatin1Char('['))
                && partsBeingSolved < DeepestParts) {
                // A part is cut from the final text.
                const QScopedValueRollback<int> deeper(partsBeingSolved, partsBeingSolved + 1);
                value = SolveFormula(value, page, ttText);
            }
            return inserted(reference.partOf(value), reference.text, type);
        });

        // What the user typed holds plain variables only.
        for (QString &freeText : freeTexts) {
            freeText = expandReferences(freeText, [&](const Reference &reference) -> ReferenceValue {
                return {isVariable(reference.text) ? GetVariable(reference.text, page) : QString()};
            });
        }
        return UI_RestoreFreeText(freeTexts, text);
    });
}
