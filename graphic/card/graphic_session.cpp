#include "graphic_session.h"

#include "common/card/host_variables.h"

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

QString clientVariable(const QString &name)
{
    const GraphicSession &session = GraphicSession::current();
    if (!session.modes.sharedVariables)
        return session.clientVariables.value(name).trimmed();
    QString value;
    GetMirVariable(name, value);
    return value.trimmed();
}
