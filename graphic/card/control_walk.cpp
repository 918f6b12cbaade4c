#include "control_walk.h"

#include "common/card/component_roles.h"
#include "toolkit/core/liveness.h"

#include <QWidget>

namespace {

QString classNameOf(const QWidget &control)
{
    const auto *component = dynamic_cast<const NamedComponent *>(&control);
    return component ? component->componentClassName() : QString::fromLatin1(control.metaObject()->className());
}

void walk(QWidget *control, const QString &className, const ControlVisitor &visit, bool &stop, bool &result)
{
    // Whoever is called may remove controls.
    QList<QPointer<QWidget>> children;
    for (QObject *child : control->children()) {
        if (auto *widget = qobject_cast<QWidget *>(child))
            children << widget;
    }
    for (const QPointer<QWidget> &child : children) {
        if (stop)
            break;
        if (toolkit::isAlive(child) && classNameOf(*child).compare(className, Qt::CaseInsensitive) == 0)
            result = visit(child, stop);
        if (!stop && toolkit::isAlive(child) && !child->children().isEmpty())
            walk(child, className, visit, stop, result);
    }
}

} // namespace

bool WalkControlsByClassName(QWidget *control, const QString &className, const ControlVisitor &visit)
{
    bool stop = false, result = true;
    if (control)
        walk(control, className, visit, stop, result);
    return result;
}

void FocusNextTabSibling(QWidget *control, bool backwards)
{
    const auto next = [backwards](const QWidget *widget) {
        return backwards ? widget->previousInFocusChain() : widget->nextInFocusChain();
    };
    for (QWidget *other = next(control); other != control; other = next(other)) {
        if (other->parentWidget() == control->parentWidget() && (other->focusPolicy() & Qt::TabFocus)
            && other->isVisible() && other->isEnabled()) {
            other->setFocus(backwards ? Qt::BacktabFocusReason : Qt::TabFocusReason);
            return;
        }
    }
}
