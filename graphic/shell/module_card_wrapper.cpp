#include "module_card_wrapper.h"

#include "common/text/encoding_info.h"
#include "common/text/fields.h"
#include "common/xml/xml_attributes.h"
#include "graphic/card/graphic_session.h"

#include <QUuid>

namespace {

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

// Whether the setup that came with the data is meant for the component itself.
bool belongsToComponent(const XmlNode &setup, TKorModulo kind)
{
    if (!setup)
        return false;
    const QString type = GetAttributeString(setup, QStringLiteral("_Type"));
    if (kind == kmTree)
        return !setup.firstElement() && (type.isEmpty() || type == QLatin1String("TRE"));
    if (kind != kmGrid)
        return !setup.firstElement();
    return type.isEmpty() || type == QLatin1String("MAT");
}

// One that only leads to further setups says nothing itself.
bool saysSomething(const XmlNode &setup)
{
    return !setup.firstElement()
        || (!setup.attributeNames().isEmpty() && !setup.selectFirst(QStringLiteral("Program/EXB/Setup")));
}

void addUsualSetup(XmlNode component, const XmlNode &given, TKorModulo kind)
{
    const auto add = [&component](std::initializer_list<std::pair<const char *, const char *>> attributes) {
        setAttributes(component.appendElement(QStringLiteral("Setup")), attributes);
    };
    if (kind == kmHtml || kind == kmWed)
        add({{"ShowBar", "Yes"}, {"Browsing", "Yes"}, {"EnableCmd", "Yes"}, {"AutoLink", "Yes"}});
    else if (kind == kmGrid)
        add({{"ShowTotal", "Yes"}, {"ShowGroup", "Yes"}, {"ShowFilter", "Yes"}});
    else if (kind == kmChart && !given)
        add({{"Typ", "VBAR"}, {"Inv", "No"}, {"Leg", "Yes"}, {"Asp", "3D"}, {"Cmd", "Yes"}, {"Dta", "Yes"},
            {"Ser", "Yes"}});
}

void addOwnSetup(XmlNode component, const XmlNode &given, TKorModulo kind)
{
    const QString load = QStringLiteral("Load");
    XmlNode setup = component.appendCopy(given);
    if (kind == kmGrid && setup.hasAttribute(load))
        setup.setAttribute(load, QStringLiteral("I")); // the data are here
    else if (kind == kmInput && GetAttributeString(setup, load) == QLatin1String("D"))
        setup.removeAttribute(load);
    if (kind == kmGrid || kind == kmTree)
        setup.removeAttribute(QStringLiteral("UserSetup")); // the section's now
}

// Setup and styles move out of the data of grids and trees into the card.
void addData(XmlNode component, const XmlNode &data, TKorModulo kind, bool withoutSetup)
{
    XmlNode content = component.appendElement(QStringLiteral("Dati"));
    content.setAttribute(QStringLiteral("Mode"), QStringLiteral("IntFun"));
    if (kind == kmGauge || kind == kmTrafficLight) {
        for (const XmlNode &node : data.selectFirst(QStringLiteral("//Dati")).elements())
            content.appendCopy(node);
        return;
    }
    XmlNode copy = content.appendCopy(data);
    if (withoutSetup && (kind == kmGrid || kind == kmTree))
        copy.child(QStringLiteral("Setup")).remove();
    if (kind == kmGrid)
        copy.child(QStringLiteral("Styles")).remove();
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
    const bool hasOwnSetup = belongsToComponent(givenSetup, kind);
    const QString context = kind == kmGrid && hasOwnSetup ? contextOf(givenSetup) : QString();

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
        const bool wanted =
            hasOwnSetup && GetAttributeString(givenSetup, QStringLiteral("UserSetup")) == QLatin1String("On");
        if (wanted || (!context.isEmpty() && !GraphicSession::current().modes.newUserSetups))
            sub.setAttribute(QStringLiteral("UserSetup"), QStringLiteral("On"));
    }
    if (kind <= kmInput)
        sub.setAttribute(QStringLiteral("Focus"), QStringLiteral("Yes"));

    XmlNode component = sub.appendElement(QString::fromLatin1(wrapper->component));
    const bool takesSetup = hasOwnSetup && saysSomething(givenSetup);
    if (takesSetup)
        addOwnSetup(component, givenSetup, kind);
    else if (!hasOwnSetup)
        addUsualSetup(component, givenSetup, kind);
    addData(component, data, kind, takesSetup);

    root.appendElement(QStringLiteral("Layout"))
        .appendElement(QStringLiteral("Sez"))
        .setAttribute(QStringLiteral("Name"), QStringLiteral("SA"));
    return xmlDeclaration() + card.toXml();
}
