#pragma once

#include <QWidget>
#include <functional>
#include <vector>

namespace toolkit {

// Tabs in as many rows as they need. Each can be hidden, none need be current, and a hook can paint them.
class TabStrip : public QWidget
{
    Q_OBJECT

public:
    struct Tab
    {
        QString text;
        QString hint;
        bool visible = true;
    };

    explicit TabStrip(QWidget *parent = nullptr);

    int count() const { return int(m_tabs.size()); }
    int insertTab(int index, const QString &text);
    void removeTab(int index);
    void moveTab(int from, int to);
    const Tab &tab(int index) const { return m_tabs[size_t(index)]; }
    void setText(int index, const QString &text);
    void setHint(int index, const QString &hint);
    void setTabVisible(int index, bool visible);

    int current() const { return m_current; } // -1: none
    void setCurrent(int index);

    int tabAt(const QPoint &point) const; // -1: none
    QRect tabRect(int index) const; // empty for a hidden tab
    int hovered() const { return m_hovered; }

    // Height of the rows that the tabs need in a width.
    int heightFor(int width) const;

    // Paints one tab in its rectangle; without a hook the strip paints a calm flat tab.
    struct Look
    {
        int index;
        QRect area;
        bool current;
        bool hovered;
    };
    using PaintHook = std::function<void(QPainter &painter, const Look &look)>;
    void setPaintHook(PaintHook hook);
    // The width that a tab takes; without a hook that of its text.
    using WidthHook = std::function<int(int index)>;
    void setWidthHook(WidthHook hook);

    QSize sizeHint() const override;

signals:
    // The user chose another tab. It becomes current unless the handler has set another one.
    void chosen(int index);
    void pressed(int index, QMouseEvent *event);
    void released(int index, QMouseEvent *event);
    void doubleClicked(int index);
    void hoverChanged(int index); // -1: none

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    bool event(QEvent *event) override;

private:
    void choose(int index);
    void setHovered(int index);
    int widthOf(int index) const;
    int rowHeight() const;
    std::vector<QRect> arranged(int width) const;
    void arrange();
    void paintTab(QPainter &painter, const Look &look) const;

    std::vector<Tab> m_tabs;
    std::vector<QRect> m_places;
    int m_current = -1;
    int m_hovered = -1;
    PaintHook m_paint;
    WidthHook m_width;
};

} // namespace toolkit
