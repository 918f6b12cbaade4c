#pragma once

#include <QImage>
#include <QString>

// The icon that a setup or a section names: by a code alone, or as a picture of the object "type;parameter;code". For a
// picture the host may have to be asked, so never while painting. Null without one.
QImage codedIcon(const QString &code);
