#pragma once

#include "common/xml/xml_document.h"

// Reads KorTray's settings into the session: display of cards and colours. Answers how many cards may be open at once.
int applyLocalSettings(const XmlDocument &settings);
