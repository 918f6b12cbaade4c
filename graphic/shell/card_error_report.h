#pragma once

#include <exception>

class TFrmScheda;

// Lets the user describe what went wrong in a card, and sends it off with the logs and a picture of the desktop.
// Without an error it is a report that the user asked for himself.
void SendErrorReport(const TFrmScheda &card, const std::exception *error);
