#pragma once

#include <QList>
#include <QWidget>

namespace toolkit {

class TabStrip;

// Pages under a strip of tabs. None need be shown, and a page can be shown although its tab is hidden. The pages fill
// the room below the tabs without a frame; without a visible tab they fill it all.
class TabPages : public QWidget
{
    Q_OBJECT

public:
    explicit TabPages(QWidget *parent = nullptr);

    TabStrip &strip() { return *m_strip; }

    int pageCount() const { return int(m_pages.size()); }
    QWidget *page(int index) const { return m_pages.value(index); }
    int indexOf(const QWidget *page) const;

    // Takes the page over from where it was, another TabPages included.
    void insertPage(int index, QWidget *page, const QString &caption);
    // Leaves the page without a parent.
    void removePage(QWidget *page);
    void movePage(QWidget *page, int index);

    QWidget *activePage() const; // none possible
    void setActivePage(QWidget *page);
    void setTabVisible(const QWidget *page, bool visible);
    void setCaption(const QWidget *page, const QString &caption);
    QString caption(const QWidget *page) const;

    QRect pageArea() const;
    // Places strip and pages now; otherwise it happens with the next event.
    void arrange();

signals:
    // Before the user's choice is shown; the page may be none.
    void pageChosen(QWidget *page);
    void pageShown(QWidget *page);

protected:
    void resizeEvent(QResizeEvent *event) override;
    bool event(QEvent *event) override;
    void childEvent(QChildEvent *event) override;

private:
    void forget(int index);

    TabStrip *m_strip;
    QList<QWidget *> m_pages;
    QWidget *m_active = nullptr;
};

} // namespace toolkit
