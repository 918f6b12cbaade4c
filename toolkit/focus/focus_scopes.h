#pragma once

#include <functional>

class QWidget;

namespace toolkit {

// Tells containers that the focus came into one of their descendants or left them, which Qt has no event for. First
// those that it left are told, from the inner to the outer one, then those that it entered, from the outer to the
// inner. Another window coming to the front changes nothing: a window keeps its place of work meanwhile.
namespace FocusScopes {

struct Handlers
{
    std::function<void()> entered;
    std::function<void()> left;
};

// Until the container is gone. Later calls replace the handlers.
void watch(QWidget *container, Handlers handlers);

} // namespace FocusScopes

} // namespace toolkit
