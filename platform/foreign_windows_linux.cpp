#include "foreign_windows.h"

#include <QDeadlineTimer>
#include <QThread>
#include <algorithm>
#include <array>
#include <cstdlib>
#include <xcb/xcb.h>

namespace platform {

namespace {

template<typename T>
struct Free
{
    void operator()(T *reply) const { std::free(reply); }
};
template<typename T>
std::unique_ptr<T, Free<T>> owned(T *reply)
{
    return std::unique_ptr<T, Free<T>>(reply);
}

// Speaks with the window manager through the properties and messages that all of them keep ("extended window manager
// hints"), on a connection of its own.
class X11Windows : public ForeignWindows
{
public:
    explicit X11Windows(xcb_connection_t *connection)
        : m_connection(connection)
        , m_root(xcb_setup_roots_iterator(xcb_get_setup(connection)).data->root)
    {
    }
    ~X11Windows() override { xcb_disconnect(m_connection); }

    QList<Window> all() override
    {
        QList<Window> windows;
        for (xcb_window_t window : windowsIn("_NET_CLIENT_LIST_STACKING", "_NET_CLIENT_LIST"))
            windows.prepend({window, titleOf(window)});
        return windows;
    }

    Handle foreground() override
    {
        const QList<xcb_window_t> active = windowsIn("_NET_ACTIVE_WINDOW");
        return active.value(0);
    }

    bool activate(Handle window) override
    {
        constexpr quint32 FromTool = 2; // programs that ask for their own windows may be refused
        tellManager(window, "_NET_ACTIVE_WINDOW", {FromTool, XCB_CURRENT_TIME, 0});
        QDeadlineTimer deadline(500);
        while (foreground() != window && !deadline.hasExpired())
            QThread::msleep(5);
        return foreground() == window;
    }

    void minimise(Handle window) override
    {
        constexpr quint32 Iconic = 3;
        tellManager(window, "WM_CHANGE_STATE", {Iconic, 0, 0});
    }

private:
    xcb_atom_t atom(const char *name)
    {
        const auto cookie = xcb_intern_atom(m_connection, false, quint16(qstrlen(name)), name);
        const auto reply = owned(xcb_intern_atom_reply(m_connection, cookie, nullptr));
        return reply ? reply->atom : xcb_atom_t(XCB_ATOM_NONE);
    }

    QByteArray property(xcb_window_t window, xcb_atom_t name)
    {
        constexpr quint32 MaximumWords = 1 << 16;
        const auto cookie =
            xcb_get_property(m_connection, false, window, name, XCB_GET_PROPERTY_TYPE_ANY, 0, MaximumWords);
        const auto reply = owned(xcb_get_property_reply(m_connection, cookie, nullptr));
        if (!reply)
            return {};
        return QByteArray(
            static_cast<const char *>(xcb_get_property_value(reply.get())), xcb_get_property_value_length(reply.get()));
    }

    QList<xcb_window_t> windowsIn(const char *name, const char *otherwise = nullptr)
    {
        const QByteArray value = property(m_root, atom(name));
        if (value.isEmpty() && otherwise)
            return windowsIn(otherwise);
        QList<xcb_window_t> windows(value.size() / qsizetype(sizeof(xcb_window_t)));
        std::copy_n(value.constData(), windows.size() * qsizetype(sizeof(xcb_window_t)),
            reinterpret_cast<char *>(windows.data()));
        return windows;
    }

    QString titleOf(xcb_window_t window)
    {
        const QByteArray title = property(window, atom("_NET_WM_NAME"));
        return title.isEmpty() ? QString::fromLatin1(property(window, XCB_ATOM_WM_NAME)) : QString::fromUtf8(title);
    }

    void tellManager(Handle window, const char *message, const std::array<quint32, 3> &data)
    {
        xcb_client_message_event_t event = {};
        event.response_type = XCB_CLIENT_MESSAGE;
        event.format = 32;
        event.window = xcb_window_t(window);
        event.type = atom(message);
        std::copy(data.begin(), data.end(), event.data.data32);
        xcb_send_event(m_connection, false, m_root,
            XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT,
            reinterpret_cast<const char *>(&event));
        xcb_flush(m_connection);
    }

    xcb_connection_t *m_connection;
    xcb_window_t m_root;
};

} // namespace

std::unique_ptr<ForeignWindows> ForeignWindows::ofDesktop()
{
    xcb_connection_t *connection = xcb_connect(nullptr, nullptr);
    if (!xcb_connection_has_error(connection))
        return std::make_unique<X11Windows>(connection);
    xcb_disconnect(connection);
    return nullptr;
}

} // namespace platform
