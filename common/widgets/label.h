#pragma once

#include "common/card/component_interface.h"
#include "common/card/component_roles.h"
#include "common/paint/display_styles.h"

#include <QImage>
#include <QWidget>

// What the setup of a label says.
struct LabelSettings
{
    bool active = false; // coloured as the title of a section
    bool selected = false;
    bool wordWrap = false;
    bool flat = false;
    QString fontName = QStringLiteral("Arial");
    BgrColour fontColour;
    BgrColour backColour = ButtonFaceColour;
    QString style;
    int fontSize = 0; // 0: as large as there is room
    Qt::Alignment align = Qt::AlignHCenter;
    QString icon;
    bool drag = false;
    bool bold = false, underline = false, italic = false;
};

// A text with an icon that stands for an object of the host: it can be clicked, dragged and dropped upon. Its font
// grows with its place. Also serves as the title of sections and as caption inside other components.
class tSchedaLabel : public QWidget,
                     public iSchedaComponent,
                     public ReloadableComponent,
                     public DragSource,
                     public NamedComponent
{
    Q_OBJECT

public:
    explicit tSchedaLabel(QWidget *parent = nullptr);

    void ElaboraXml(const ComponentPlace &place, const tSchedaDomDocument &Xml, const XmlNode &SetupNode) override;
    void ReloadProcedure(const tSchedaDomDocument &Xml, const XmlNode &SetupNode) override;
    void ClearKeepSetup() override { KeepSetup = false; }

    QString GetDropInfo() const override { return m_object.dropText(); }
    QStringList GetDragList() const override;
    QString componentClassName() const override { return QStringLiteral("tSchedaLabel"); }

    QString text() const { return m_object.text; }
    void setText(const QString &text);
    const LabelSettings &settings() const { return m_settings; }
    void setSettings(const LabelSettings &settings);
    void setIcon(const QImage &icon);
    void setLoaded(bool loaded); // as a title: the section below has its data
    void setSelected(bool selected);
    // The size that the text now has, in pixels.
    int fontHeight() const;

    bool KeepSetup = false;

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void enterEvent(QEnterEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    void readSetup(const XmlNode &setup);
    void readObject(const XmlNode &root, bool withStyle);
    void applyStyle();
    QFont fittingFont() const;
    void paintBackground(QPainter &painter) const;
    bool ProcessEvent(tSchedaEventType event, const QString &cargo = {}, const QStringList &dragList = {});
    void openPopup();

    ComponentPlace m_place;
    LabelSettings m_settings;
    DisplayFont m_font;
    ObjectKey m_object;
    QImage m_icon;
    QPoint m_pressed;
    bool m_loaded = true;
    bool m_mouseOver = false;
    bool m_doubleClicked = false;
};
