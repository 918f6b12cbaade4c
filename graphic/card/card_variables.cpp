/*
 * Finds and changes the variables that a card's formulas and functions name. GetVariable() asks
 * the names that the card answers itself, then the stores from the section outwards to the session
 * and the host. SetVariable() makes the same search and writes through the function that came with
 * the value, so a change lands where the look-up decided.
 */
#include "common/card/host_variables.h"
#include "common/log/guarded.h"
#include "common/text/fields.h"
#include "common/text/references.h"
#include "graphic/shell/card_window.h"
#include "graphic_session.h"
#include "section_lookup.h"
#include "section_page.h"
#include "section_page_control.h"
#include "toolkit/core/liveness.h"
#include "variable_lists.h"

#include <functional>
#include <optional>

namespace {

struct Found
{
    QString value;
    // Where a changed value belongs; none for names that the card answers itself.
    std::function<void(const QString &)> write = {};
};

void writeToComponents(const QString &name, const QString &value)
{
    GraphicSession::current().componentVariables.set(name, value);
}

bool isKeptByHost(const QString &name)
{
    static const QStringList always = {QStringLiteral("*NOW"), QStringLiteral("*NOWDAY"), QStringLiteral("*NOWMILLIS"),
        QStringLiteral("MI.CLIBAS"), QStringLiteral("MI.CLISCH"), QStringLiteral("MI.CLIEMU")};
    // With shared variables every name is asked of the host; otherwise only those with two leading
    // underscores and the fixed ones.
    return GraphicSession::current().modes.sharedVariables || name.startsWith(QLatin1String("__"))
        || always.contains(name);
}

QString hostVariable(const QString &name)
{
    QString value;
    GetMirVariable(name, value);
    return value;
}

// From the inner to the outer scope; the first store that knows the name counts.
Found lookUp(TFrmScheda &card, const QString &name, tSchedaTabSheet *page)
{
    // Returned without a writer, so SetVariable() leaves the clipboard alone.
    if (name == QLatin1String("*CLIPBOARD") || name == QLatin1String("*CLIPTYPE"))
        return {hostVariable(name)};

    const QPointer<tSchedaTabSheet> section(page);
    if (toolkit::isAlive(section) && section->Variables.contains(name))
        return {section->Variables.value(name),
            [section, name](const QString &value) { section->Variables.set(name, value); }};

    tSchedaTabSheet *host = GetParentSchedaScrollBox(page);
    if (!host && toolkit::isAlive(page)) // an expanded section stands outside its sub-card
        host = GetParentSchedaScrollBox(page->OriginalPageControl());
    // Goes outwards through the enclosing sub-cards. For X inside A inside B it tries "A.X", then
    // "B.X"; the plain "X" of the card follows after the loop. Hosts without a title are skipped.
    for (; host; host = GetParentSchedaScrollBox(host)) {
        const QString full = host->Title + QLatin1Char('.') + name;
        if (!host->Title.isEmpty() && card.fVariables.contains(full))
            return {
                // The writers refer to the card itself, so a Found must not outlive it.
                card.fVariables.value(full), [&card, full](const QString &value) { card.fVariables.set(full, value); }};
    }
    if (card.fVariables.contains(name))
        return {card.fVariables.value(name), [&card, name](const QString &value) { card.fVariables.set(name, value); }};

    const GraphicSession &session = GraphicSession::current();
    const auto write = [name](const QString &value) { writeToComponents(name, value); };
    if (session.componentVariables.contains(name))
        return {session.componentVariables.value(name), write};
    // Even a value of the host or the client is written to the component variables. These are
    // asked first, so the changed value hides the original from then on.
    return {isKeptByHost(name) ? hostVariable(name) : session.clientVariables.value(name), write};
}

std::optional<QString> builtIn(TFrmScheda &card, const QString &name, tSchedaTabSheet *page)
{
    // Without a living page the section that last had the focus stands in; *ISSUB looks at the
    // given page only.
    tSchedaTabSheet *section = toolkit::isAlive(page) ? page : card.GetLastFocusedSheet();
    if (name == QLatin1String("*SCHFUN"))
        return card.XmlHeader.rFunzione;
    if (name == QLatin1String("*SCHMEM"))
        return card.fNomeScheda;
    if (name == QLatin1String("*SCHSSC"))
        return card.RecF.object(4).type;
    if (name == QLatin1String("*SCHTIT"))
        return card.XmlHeader.rTitolo1 + QLatin1Char(' ') + card.XmlHeader.rTitolo2;
    if (name == QLatin1String("*ISSUB"))
        return GetParentSchedaScrollBox(page) ? QStringLiteral("1") : QStringLiteral("0");
    if (name == QLatin1String("*SELFID") || name == QLatin1String("*SELF"))
        return section ? section->Title : QString();
    if (name == QLatin1String("*SUBCARDID")) {
        const tSchedaTabSheet *host = GetParentSchedaScrollBox(section);
        return host ? host->Title : QString();
    }
    if (name == QLatin1String("*CARDID"))
        return QStringLiteral("FormId=") + card.gCodFinestra;
    if (name == QLatin1String("*SEZFUN"))
        return section ? section->Fnz() : QString();
    return {};
}

// L(2) is the second entry of the list L, unless that is empty and a variable bears this very name.
Found lookUpIndexed(TFrmScheda &card, const QString &name, tSchedaTabSheet *page)
{
    const qsizetype open = name.indexOf(QLatin1Char('('));
    const int index = open < 0 ? 0 : UI_GetStringBetween(name, QStringLiteral("("), QStringLiteral(")")).toInt();
    // Text that is not a number gives 0, so "L(x)" is looked up as a plain name. For "L(2)" with L
    // holding "a;b;c" the answer is "b".
    if (index > 0) {
        Found list = lookUp(card, name.left(open), page);
        list.value = UI_ExtractString(list.value, index, QLatin1Char(';'));
        if (!list.value.isEmpty())
            return list;
    }
    return lookUp(card, name, page);
}

QString withNationalCharacters(QString name)
{
    // "&amp;" comes last, so that "&amp;#167;" ends as "&#167;" and is not decoded twice.
    return name.replace(QLatin1String("&#167;"), QStringLiteral("§"))
        .replace(QLatin1String("&#163;"), QStringLiteral("£"))
        .replace(QLatin1String("&amp;"), QStringLiteral("&"));
}

} // namespace

QString TFrmScheda::GetVariable(const QString &name, tSchedaTabSheet *page)
{
    Reference reference;
    // "NAME:3:5" asks for a part of NAME, with from 3 and length 5; the part is cut only after the
    // whole value is known.
    reference.name = withNationalCharacters(UI_ExtractString(name, 1, QLatin1Char(':')));
    reference.from = UI_ExtractString(name, 2, QLatin1Char(':')).toInt();
    reference.length = UI_ExtractString(name, 3, QLatin1Char(':')).toInt();

    QString value;
    if (const auto known = builtIn(*this, reference.name, page))
        value = *known;
    else
        value = lookUpIndexed(*this, reference.name, page).value;
    // A stored *RUNTIME is a marker: the real value is fetched from the host at each reading.
    if (value == QLatin1String("*RUNTIME"))
        value = hostVariable(reference.name);
    return reference.partOf(value);
}

void TFrmScheda::SetVariable(const QString &name, const QString &value, tSchedaTabSheet *page)
{
    // Names that the card answers itself cannot be set.
    if (builtIn(*this, name, page))
        return;
    const Found found = lookUpIndexed(*this, name, page);
    // Only a variable that already has a value is changed; an unknown or empty one stays as it is.
    if (!found.value.isEmpty() && found.write)
        found.write(value);
}

QString TFrmScheda::GetVariablesString() const
{
    // Holds the card's own variables only, not those of its sections or of the session.
    return variableListOf(fVariables);
}
