#pragma once

#include <QList>
#include <QPixmap>
#include <QString>
#include <functional>
#include <memory>

namespace toolkit {

// One entry of a menu, and with its children a menu itself. It is plain data that can be built, searched, changed and
// clicked by code while nothing is shown; MenuPopup draws it. An entry lives as long as its menu or somebody else holds
// it, so a click may well replace the menu that it came from.
class MenuItem : public std::enable_shared_from_this<MenuItem>
{
public:
    using Pointer = std::shared_ptr<MenuItem>;
    using Handler = std::function<void(MenuItem &item)>;

    explicit MenuItem(const QString &caption = QString());
    MenuItem(const MenuItem &other); // with copies of its children, outside any menu
    MenuItem &operator=(const MenuItem &) = delete;
    virtual ~MenuItem();
    virtual Pointer copy() const; // to be overridden where a class adds fields

    static constexpr auto Separator = "-";
    bool isSeparator() const { return caption == QLatin1String(Separator); }

    QString caption;
    QString hint; // the title of a separator
    QString shortCut; // shown only: whoever owns the keys runs it
    QPixmap image;
    int tag = 0;
    bool enabled = true;
    bool visible = true;
    bool checked = false;

    Handler onClick; // of an entry without children
    Handler onOpen; // before its children are shown; may change them

    void click(); // nothing while disabled
    void open();

    MenuItem *parent() const { return m_parent; }
    MenuItem &root();
    const QList<Pointer> &children() const { return m_children; }

    template<typename Item = MenuItem, typename... Arguments>
    std::shared_ptr<Item> add(Arguments &&...arguments)
    {
        auto item = std::make_shared<Item>(std::forward<Arguments>(arguments)...);
        append(item);
        return item;
    }
    void addSeparator(const QString &title = QString());
    void append(const Pointer &item); // from wherever it stands
    void insert(int index, const Pointer &item); // at the end when there are fewer
    void remove(); // from its menu
    void clear();

    // The first entry below this one for which the test holds, in reading order.
    Pointer find(const std::function<bool(const MenuItem &)> &matches) const;

private:
    MenuItem *m_parent = nullptr;
    QList<Pointer> m_children;
};

} // namespace toolkit
