/*
 * Turns conditions on indicators into attribute codes across an XML tree. The walk goes down from
 * the given node, gathers the codes of one element at a time, and cuts each condition into groups
 * and each group into slots. Nothing is kept between calls.
 */
#include "conditional_attributes.h"

#include "common/log/guarded.h"
#include "common/messages/message_service.h"
#include "common/text/translated_texts.h"
#include "common/xml/xml_attributes.h"

#include <QStringList>
#include <optional>

namespace {

constexpr qsizetype SlotLength = 3; // "N" or a blank, then the indicator's number

bool isOn(const QString &indicators, QStringView number)
{
    bool isNumber = false;
    const int position = number.toInt(&isNumber);
    if (!isNumber) {
        UI_ShowMessage(translatedTexts().GetStringByName(QStringLiteral("DLP.0262")) + QStringLiteral(" (") + number
            + QLatin1Char(')'));
        // An unreadable number counts as on, so a slot with "N" in front of it fails.
        return true;
    }
    // Hosts number indicators from 1 to 99 but send only those in use: the others are off.
    return position >= 1 && position <= indicators.size() && indicators.at(position - 1) == QLatin1Char('1');
}

bool groupHolds(QString group, const QString &indicators)
{
    // A group may leave out the blank of its first slot: "01N02" becomes " 01N02", which cuts into
    // " 01" and "N02".
    if (!group.isEmpty() && group.at(0).isDigit())
        group.prepend(QLatin1Char(' '));
    // Stays without a value while no slot holds a number, so an empty group does not hold.
    std::optional<bool> result;
    for (qsizetype start = 0; start + 1 < group.size(); start += SlotLength) {
        const QStringView number = QStringView(group).mid(start + 1, SlotLength - 1);
        if (number.trimmed().isEmpty())
            continue;
        const bool negated = group.at(start) == QLatin1Char('N');
        const bool holds = isOn(indicators, number) != negated;
        result = result.value_or(true) && holds;
    }
    return result.value_or(false);
}

// Goes from left to right without precedence: in "(01)OR(02)AND(03)" the last group is joined to
// the result of the first two. With indicators "100" that is true, true, then false.
bool evaluate(const QString &condition, const QString &indicators)
{
    bool result = false;
    for (QString rest = condition; !rest.isEmpty();) {
        const qsizetype end = rest.indexOf(QLatin1Char(')')); // the last group may be left open
        const bool holds = groupHolds(rest.left(end).section(QLatin1Char('('), 1), indicators);
        if (rest.startsWith(QLatin1Char('O')))
            result = result || holds;
        else if (rest.startsWith(QLatin1Char('A')))
            result = result && holds;
        else
            result = holds;
        rest = end < 0 ? QString() : rest.mid(end + 1).trimmed();
    }
    return result;
}

QString codesInForce(const XmlNode &conditions, const QString &indicators)
{
    QStringList codes;
    for (const XmlNode &condition : conditions.elements(QStringLiteral("Condizione"))) {
        const bool holds = EvaluateIndicatorCondition(GetAttributeString(condition, QStringLiteral("Se")), indicators);
        const QString code = GetAttributeString(condition, QStringLiteral("Allora"));
        // "VI" works the other way round: it adds nothing while its condition holds, and "NV" when
        // it fails.
        const bool isVisibility = code == QLatin1String("VI");
        if (holds && !isVisibility)
            codes << code;
        else if (!holds && isVisibility)
            codes << QStringLiteral("NV");
    }
    return codes.join(QLatin1Char(','));
}

void settleBelow(const XmlNode &parent, const QString &indicators)
{
    for (const XmlNode &element : parent.elements()) {
        if (XmlNode conditions = element.child(QStringLiteral("Condizioni"))) {
            const QString codes = codesInForce(conditions, indicators);
            // Removed before the walk goes on, so that it does not descend into the conditions.
            conditions.remove();
            SetAttributeString(element, QStringLiteral("Attributi"), codes);
        }
        settleBelow(element, indicators);
    }
}

} // namespace

bool EvaluateIndicatorCondition(const QString &condition, const QString &indicators)
{
    // Without indicators each condition holds, so ImpostaAttributi then lists the codes other than
    // "VI" and no "NV".
    return guarded("tUI_XmlHandler.NormalizzaXmlVideo(Indicatori)",
        [&] { return condition.isEmpty() || indicators.isEmpty() || evaluate(condition, indicators); });
}

void ImpostaAttributi(const XmlNode &node, const QString &indicators)
{
    guarded("ImpostaAttributi", [&] { settleBelow(node, indicators); });
}
