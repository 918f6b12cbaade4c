#include "common/card/init_datas.h"
#include "common/log/guarded.h"
#include "common/text/fields.h"
#include "common/text/translated_texts.h"
#include "common/xml/xml_attributes.h"
#include "graphic/components/grid/data/expression_solver.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "section_page_control.h"
#include "setup_inheritance.h"
#include "toolkit/core/liveness.h"

#include <algorithm>

namespace {

const QString Name = QStringLiteral("Name");
const QString Type = QStringLiteral("_Type");

bool isForAnyTag(const QString &type)
{
    return type.isEmpty() || type == QLatin1String("DFT");
}

} // namespace

void tSchedaTabSheet::NormalizeSetupNodes(const QList<XmlNode> &nodes)
{
    guarded("tSchedaTabSheet.NormalizeSetupNodes", [&] {
        int number = 0;
        for (const XmlNode &node : nodes) {
            ++number;
            NormalizeSetupNode(node, *this);
            if (GetAttributeString(node, Name).isEmpty())
                SetAttributeString(node, Name, QStringLiteral("Default%1").arg(number));
        }
    });
}

// Without a name, or with one that nobody bears, the first setup that no other one builds upon.
XmlNode tSchedaTabSheet::GetSetupNode(const QString &name, const QString &type, bool forceType) const
{
    const QList<XmlNode> setups = SetupNodes.root().elements();
    const auto fits = [&](const XmlNode &node) {
        const QString own = GetAttributeString(node, Type);
        return own == type || (!forceType && isForAnyTag(own));
    };
    const bool isKnown = !name.isEmpty() && std::any_of(setups.begin(), setups.end(), [&](const XmlNode &node) {
        return GetAttributeString(node, Name) == name;
    });
    for (const XmlNode &node : setups) {
        const QString own = GetAttributeString(node, Name);
        if (fits(node) && (isKnown ? own == name : IsLeafSetup(own)))
            return node;
    }
    return {};
}

XmlNode tSchedaTabSheet::GetSpecificSetupNode(const QString &name) const
{
    return GetSetupNode(name, FinalItemName(), false);
}

bool tSchedaTabSheet::IsLeafSetup(const QString &name) const
{
    const QList<XmlNode> setups = SetupNodes.root().elements();
    return name.isEmpty() || std::none_of(setups.begin(), setups.end(), [&](const XmlNode &node) {
        return GetAttributeString(node, QStringLiteral("Parent")) == name;
    });
}

QList<XmlNode> tSchedaTabSheet::NoGlobalSetupNodes(const QString &type) const
{
    QList<XmlNode> own;
    for (const XmlNode &node : SetupNodes.root().elements(QStringLiteral("Setup"))) {
        const bool global = GetAttributeString(node, QStringLiteral("_Global")) == QLatin1String("Yes");
        if (!global && (!node.hasAttribute(Type) || GetAttributeString(node, Type) == type))
            own << node;
    }
    return own;
}

XmlNode tSchedaTabSheet::GetUserSetupFromList(const QString &name, const QString &type) const
{
    const QString wanted = QString(name).remove(QLatin1Char('&'));
    const QString nameless =
        translatedTexts().GetStringByNameDef(QStringLiteral("DLP.0311"), QStringLiteral("Setup utente"));
    int number = 0;
    for (const XmlNode &node : UserSetupNodes.root().elements()) {
        ++number;
        const QString own = GetAttributeString(node, Name);
        const QString text = GetAttributeString(node, QStringLiteral("Txt"));
        const QString ownType = GetAttributeString(node, Type);
        const bool fits = ownType == type || isForAnyTag(ownType);
        const bool isNameless = own.isEmpty() || own == QLatin1String("**");
        const bool isMeant = own == name || QString(text).remove(QLatin1Char('&')) == wanted
            || (isNameless && wanted == QStringLiteral("%1 %2").arg(nameless).arg(number));
        if (fits && isMeant)
            return node;
    }
    return {};
}

XmlNode tSchedaTabSheet::GetCurrentSetupNode() const
{
    return SetupNode || !fUserSetupActive ? SetupNode : fUserSetupNode;
}

// A saved setup keeps only what differs from the default, unless its parent would otherwise impose another value.
void tSchedaTabSheet::SetSetupAttribute(
    XmlNode setup, const QString &name, const QString &current, const QString &defaultValue, bool sameSetup)
{
    const XmlNode parent = GetSetupNode(GetAttributeString(setup, QStringLiteral("Parent")), FinalItemName(), false);
    if (sameSetup || current != defaultValue || (parent && parent.hasAttribute(name)))
        SetAttributeString(setup, name, current);
    else
        RemoveAttribute(setup, name);
}

bool tSchedaTabSheet::SelectedFromSetup() const
{
    const auto value = [this](const char *name) { return GetAttributeString(SetupNode, QString::fromLatin1(name)); };
    if (SetupNode
        && (value("SelFirst").compare(QLatin1String("YES"), Qt::CaseInsensitive) == 0 || !value("SelItem").isEmpty()
            || !value("SelName").isEmpty() || !value("SelectRow").isEmpty()))
        return true;
    const tSchedaPageControl *control = PageControl();
    return control && control->StartFocus;
}

// Attributes may hold variables, or an expression in braces; one that answers "1;a;b" stands for a, "0;a;b" for b.
QString tSchedaTabSheet::GetAttributeWithFormula(const XmlNode &node, const QString &name)
{
    return guarded("tSchedaTabSheet.GetAttributeWithFormula", [&]() -> QString {
        const QString text = GetAttributeString(node, name);
        if (!text.startsWith(QLatin1Char('{')))
            return toolkit::isAlive(m_card) ? m_card->SolveFormula(text, this, ttText) : text;
        const QString value = CallExpressionSolver(text);
        const QString choice = UI_ExtractString(value, 1, QLatin1Char(';'));
        if (!value.contains(QLatin1Char(';')) || (choice != QLatin1String("1") && choice != QLatin1String("0")))
            return value;
        return UI_ExtractString(value, choice == QLatin1String("1") ? 2 : 3, QLatin1Char(';'));
    });
}

QString tSchedaTabSheet::UserSetupName() const
{
    const bool newServer = initDatas().KorvoVersion.toInt() > 2;
    if (!fDataContext.isEmpty() && newServer)
        return fDataContext;
    const QString card = UI_ExtractString(fScheda, 3, QLatin1Char(';'));
    return (card.isEmpty() ? Title : card + QLatin1Char('/') + Title).left(15);
}

QString tSchedaTabSheet::CallExpressionSolver(const QString &formula)
{
    return guarded("tSchedaTabSheet.CallExpressionSolver", [&] {
        // A doubled quote is a quote of the expression, a single one marks an operand.
        QString text = formula;
        text.remove(QLatin1Char('{')).remove(QLatin1Char('}'));
        text.replace(QLatin1String("''"), QLatin1String("&doubleapos;"))
            .replace(QLatin1String("'"), QLatin1String("&apos;"))
            .replace(QLatin1String("&doubleapos;"), QLatin1String("'"));
        if (toolkit::isAlive(m_card))
            text = m_card->SolveFormula(text, this, ttText);
        return tExpressionSolver().SolveComplexExpression(text);
    });
}
