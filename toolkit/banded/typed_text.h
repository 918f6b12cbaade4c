#pragma once

#include <QKeyEvent>

namespace toolkit {

// Whether a key writes text instead of giving a command. Windows reports AltGr, which writes "@", as Ctrl with Alt.
inline bool writesText(const QKeyEvent &event)
{
    constexpr Qt::KeyboardModifiers AltGr = Qt::ControlModifier | Qt::AltModifier;
    const Qt::KeyboardModifiers held = event.modifiers() & AltGr;
    return !event.text().isEmpty() && event.text().at(0).isPrint() && (!held || held == AltGr);
}

} // namespace toolkit
