/*
 * Builds the panels of a card from its nested Sez nodes. CreaPannelli makes a scroll box for one
 * node, sizes it, docks it in its parent and then calls itself for the children, whose percentages
 * refer to the size just given. Being a bottom panel is handed down: below such a panel every
 * other one is also hidden and docked without an edge. In debug mode each panel gets a label with
 * its remark or name.
 */
#include "common/log/guarded.h"
#include "common/widgets/loading_panel.h"
#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_window.h"
#include "section_scrollbox.h"
#include "toolkit/layout/align_layout.h"
#include "toolkit/layout/edge_splitter.h"

#include <QLabel>

using toolkit::AlignLayout;

namespace {

struct PanelPlace
{
    QString name, remark, size;
    // Stays so when the node names no edge; size is then empty too.
    AlignLayout::Edge edge = AlignLayout::Client;

    bool isUpright() const { return edge == AlignLayout::Left || edge == AlignLayout::Right; }
};

// Attribute names count in any case of letters; of several edges the last one is meant.
PanelPlace readPlace(const XmlNode &node)
{
    static const std::pair<const char *, AlignLayout::Edge> edges[] = {{"TOP", AlignLayout::Top},
        {"BOTTOM", AlignLayout::Bottom}, {"LEFT", AlignLayout::Left}, {"RIGHT", AlignLayout::Right}};
    PanelPlace place;
    for (const QString &attribute : node.attributeNames()) {
        const QString key = attribute.toUpper();
        const QString value = GetAttributeString(node, attribute);
        if (key == QLatin1String("NAME"))
            place.name = value;
        if (key == QLatin1String("REM"))
            place.remark = value;
        // The value of the edge attribute is the size: Left="30%" gives the edge Left and the size
        // "30%".
        for (const auto &[name, edge] : edges) {
            if (key == QLatin1String(name)) {
                place.edge = edge;
                place.size = value;
            }
        }
    }
    return place;
}

// A percentage is taken of the room in whole pixels: "25%" of 800 gives 200. Text that is no whole
// number counts as 0, so "12.5%" gives 0 as well.
int pixels(const QString &size, int room)
{
    if (size.endsWith(QLatin1Char('%')))
        return room * size.chopped(1).toInt() / 100;
    return size.toInt();
}

// Panels whose content the user opens with function keys stay out of sight until then.
bool holdsKeyButtons(const XmlNode &root, const QString &name)
{
    for (const XmlNode &section : root.elements(QStringLiteral("Sez"))) {
        if (GetAttributeString(section, QStringLiteral("Name")) == name
            && GetAttributeString(section, QStringLiteral("Type")) == QLatin1String("*KEYBOTTOM"))
            return true;
    }
    return false;
}

// Climbs to the topmost element; the document above it is no element and ends the loop.
XmlNode rootOf(XmlNode node)
{
    while (node.parent().isElement())
        node = node.parent();
    return node;
}

bool isDocked(const XmlNode &node)
{
    for (const char *edge : {"Left", "Right", "Top", "Bottom"}) {
        if (!GetAttributeString(node, QString::fromLatin1(edge)).isEmpty())
            return true;
    }
    return false;
}

// Asks for presence, where isDocked asks for a value. A child with an empty Left attribute
// therefore belongs to neither pass of CreaPannelli.
bool namesAnEdge(const XmlNode &node)
{
    for (const char *edge : {"Left", "Right", "Top", "Bottom"}) {
        if (node.hasAttribute(QString::fromLatin1(edge)))
            return true;
    }
    return false;
}

} // namespace

// Panels are built from the outside in: docked ones first, in the order of the document, then those that fill the rest.
void TFrmScheda::CreaPannelli(QWidget *parent, const XmlNode &node, bool isBottom)
{
    guarded("tFrmScheda.CreaPannelli", QStringLiteral("Generico"), gCodFinestra, [&] {
        const PanelPlace place = readPlace(node);
        auto *panel = new tSchedaScrollbox(parent);
        panel->Name = place.name;
        panel->fRemark = place.remark;
        panel->SetIsBottom(isBottom || holdsKeyButtons(rootOf(node), place.name));

        // A bottom panel ignores its edge, and so gets neither a size of its own nor a splitter.
        const bool docked = place.edge != AlignLayout::Client && !panel->IsBottom();
        const int size = pixels(place.size, place.isUpright() ? parent->width() : parent->height());
        // The size goes along the edge's own direction, the other one is taken from the parent:
        // Left="25%" in a parent of 400 by 300 gives 100 by 300. At least one pixel is kept.
        if (docked)
            panel->resize(place.isUpright() ? std::max(size, 1) : parent->width(),
                place.isUpright() ? parent->height() : std::max(size, 1));
        // A size that is given but comes to 0 hides the panel; without a size it is shown.
        panel->setVisible(!panel->IsBottom() && (place.size.isEmpty() || size > 0));
        AlignLayout::of(parent).dock(panel, docked ? place.edge : AlignLayout::Client);
        // isHidden tells whether the panel itself was hidden. isVisible would also be false as
        // long as a parent is not shown yet, and the splitter would be left out.
        if (docked && !panel->isHidden())
            (new toolkit::EdgeSplitter(panel))->show();
        ShowDebugLabel(panel, *panel);

        const QList<XmlNode> children = node.elements(QStringLiteral("Sez"));
        for (const XmlNode &child : children) {
            if (isDocked(child))
                CreaPannelli(panel, child, panel->IsBottom());
        }
        for (const XmlNode &child : children) {
            if (!namesAnEdge(child))
                CreaPannelli(panel, child, panel->IsBottom());
        }
    });
}

void TFrmScheda::ShowDebugLabel(QWidget *parent, const tSchedaScrollbox &panel)
{
    if (fDebugMode == debugNone)
        return;
    auto *label = new QLabel(panel.fRemark.isEmpty() ? panel.Name : panel.fRemark, parent);
    label->setAlignment(Qt::AlignCenter);
    AlignLayout::of(parent).dock(label, AlignLayout::Client);
}
