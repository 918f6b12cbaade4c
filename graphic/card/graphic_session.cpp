#include "graphic_session.h"

namespace {

std::unique_ptr<GraphicSession> session;

} // namespace

GraphicSession &GraphicSession::current()
{
    if (!session)
        session = std::make_unique<GraphicSession>();
    return *session;
}

void GraphicSession::reset()
{
    session.reset();
}
