#pragma once

#include <exception>

// KorTray's exception handler: gets what nobody has caught while an event was handled. The user goes on working; when
// it happened in front of him, in a component of the card he is in, he may report it.
void reportApplicationException(const std::exception &error);
