#pragma once

#include <QString>

// Line breaks and tabs would not survive in an XML attribute: documents carry them as references, a line break always
// as "&#xD;&#xA;".
QString UI_XmlEscape(const QString &text);
QString UI_XmlUnescape(const QString &text);
