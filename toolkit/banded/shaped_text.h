#pragma once

#include <QStaticText>

class QFont;

namespace toolkit {

// A line of text in its font, cut with dots where it is wider than the room. Finding the shapes of its letters takes
// longer than painting them, and scrolling or a move of the focus paints the same texts again: those painted last are
// remembered. Main thread.
QStaticText shapedText(const QString &text, const QFont &font, int room);

} // namespace toolkit
