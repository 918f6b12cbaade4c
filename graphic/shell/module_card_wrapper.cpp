#include "module_card_wrapper.h"

#include "common/text/encoding_info.h"
#include "common/text/fields.h"
#include "common/xml/xml_attributes.h"
#include "graphic/card/graphic_session.h"

#include <QUuid>

namespace {

const QString Yes = QStringLiteral("Yes");

struct Wrapper
{
    const char *text;
    const char *caption;
    const char *component;
};

// By kind of module; cards and spreadsheets are not wrapped.
const Wrapper *wrapperOf(TKorModulo kind)
{
    static constexpr Wrapper grid{"Matrice", "Matrice", "MAT"}, chart{"Grafico", "Grafico", "CHA"},
        gauge{"Grafico", "Grafico", "GAU"}, light{"Grafico", "Grafico", "SEM"}, input{"Input Panel", "*NONE", "INP"},
        browser{"Browser", "*NONE", "HTM"}, tree{"Matrice", "Albero", "TRE"}, preview{"Preview", "*NONE", "PRW"};
    switch (kind) {
    case kmGrid:
        return &grid;
    case kmChart:
        return &chart;
    case kmGauge:
        return &gauge;
    case kmTrafficLight:
        return &light;
    case kmInput:
        return &input;
    case kmHtml:
    case kmWed:
        return &browser;
    case kmTree:
        return &tree;
    case kmPreview:
        return &preview;
    default:
        return nullptr;
    }
}

void setAttributes(XmlNode node, std::initializer_list<std::pair<const char *, const char *>> attributes)
{
    for (const auto &[name, value] : attributes)
        node.setAttribute(QString::fromLatin1(name), QString::fromLatin1(value));
}

// The setup that came with the data, or the usual one of the kind.
void addSetup(XmlNode component, const XmlNode &given, TKorModulo kind)
{
    const QString type = GetAttributeString(given, QStringLiteral("_Type"));
    const bool isForGrids = type.isEmpty() || type == QLatin1String("MAT");
    if (given && !given.firstElement() && (kind != kmGrid || isForGrids)) {
        XmlNode setup = component.appendCopy(given);
        if (kind == kmGrid)
            setup.setAttribute(QStringLiteral("Load"), QStringLiteral("I"));
        else if (kind == kmInput && GetAttributeString(setup, QStringLiteral("Load")) == QLatin1String("D"))
            setup.removeAttribute(QStringLiteral("Load"));
        return;
    }
    if (kind == kmHtml || kind == kmWed)
        setAttributes(component.appendElement(QStringLiteral("Setup")),
            {{"ShowBar", "Yes"}, {"Browsing", "Yes"}, {"EnableCmd", "Yes"}, {"AutoLink", "Yes"}});
    else if (kind == kmGrid && (!given || !isForGrids))
        setAttributes(component.appendElement(QStringLiteral("Setup")),
            {{"ShowTotal", "Yes"}, {"ShowGroup", "Yes"}, {"ShowFilter", "Yes"}});
    else if (kind == kmChart && !given)
        setAttributes(component.appendElement(QStringLiteral("Setup")),
            {{"Typ", "VBAR"}, {"Inv", "No"}, {"Leg", "Yes"}, {"Asp", "3D"}, {"Cmd", "Yes"}, {"Dta", "Yes"},
                {"Ser", "Yes"}});
}

// By which the section's user setups are kept: the context of the data, else their service and method.
QString sectionId(const XmlNode &root, const QString &context)
{
    if (!context.isEmpty())
        return context;
    const QString function = GetAttributeString(root.child(QStringLiteral("Service")), QStringLiteral("Funzione"));
    const QString header = UI_ExtractStringBetween(function, QStringLiteral("F("), QStringLiteral(")"), false);
    const QString id = UI_ExtractString(header, 2, QLatin1Char(';')) + UI_ExtractString(header, 3, QLatin1Char(';'));
    return id.isEmpty() ? QUuid::createUuid().toString().toUpper() : id;
}

QString contextOf(const XmlNode &setup)
{
    const XmlNode program = setup.child(QStringLiteral("Program"));
    const XmlNode component = program.child(QStringLiteral("EXB"));
    return GetAttributeString(component ? component : program, QStringLiteral("Context"));
}

} // namespace

QString wrappedCard(const QString &text, const tSchedaDomDocument &document, TKorModulo kind)
{
    const Wrapper *wrapper = wrapperOf(kind);
    if (!wrapper)
        return text;
    const XmlNode data = document.root();
    const XmlNode givenSetup = data.child(QStringLiteral("Setup"));
    const QString context = contextOf(givenSetup);

    XmlDocument card;
    XmlNode root = card.setRoot(QStringLiteral("UiKorvo"));
    root.setAttribute(QStringLiteral("Testo"), QString::fromLatin1(wrapper->text));
    if (kind == kmGrid)
        root.appendCopy(data.child(QStringLiteral("Styles")));

    XmlNode section = root.appendElement(QStringLiteral("Sez"));
    section.setAttribute(QStringLiteral("Name"), QStringLiteral("SA"));
    XmlNode sub = section.appendElement(QStringLiteral("Sub"));
    sub.setAttribute(QStringLiteral("Tit"), QString::fromLatin1(wrapper->caption));
    if (kind == kmGrid || kind == kmTree) {
        sub.setAttribute(QStringLiteral("Id"), sectionId(data, context));
        const bool wanted = GetAttributeString(givenSetup, QStringLiteral("UserSetup")) == QLatin1String("On");
        if (wanted || (!context.isEmpty() && !GraphicSession::current().modes.newUserSetups))
            sub.setAttribute(QStringLiteral("UserSetup"), QStringLiteral("On"));
    }
    if (kind <= kmInput)
        sub.setAttribute(QStringLiteral("Focus"), Yes);

    XmlNode component = sub.appendElement(QString::fromLatin1(wrapper->component));
    addSetup(component, givenSetup, kind);
    XmlNode content = component.appendElement(QStringLiteral("Dati"));
    content.setAttribute(QStringLiteral("Mode"), QStringLiteral("IntFun"));
    content.appendCopy(data);

    root.appendElement(QStringLiteral("Layout"))
        .appendElement(QStringLiteral("Sez"))
        .setAttribute(QStringLiteral("Name"), QStringLiteral("SA"));
    return xmlDeclaration() + card.toXml();
}
