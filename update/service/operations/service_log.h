#pragma once

#include <QString>

// One line of the service's log.
void logStep(const QString &text);
