#pragma once

#include <QString>

// Names that the host builds from its codes hold characters that cannot stand in an XML name ("A-B/C"). They travel
// as markers of letters ("A_UIM_B_UIB_C"). A text that holds a marker already is decoded to the character.

QString UI_EncodeSpecialChars(const QString &text);
QString UI_DecodeSpecialChars(const QString &text);

// Also takes away blanks and makes "_" of all that is left beside letters, digits and "_": a name for components.
QString UI_EncodeIdentifier(const QString &text);
