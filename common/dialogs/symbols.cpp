#include "symbols.h"

#include <QIcon>

QPixmap dialogSymbol(const char *name)
{
    Q_INIT_RESOURCE(dialogs); // the resources of a static library are not there by themselves
    return QIcon(QStringLiteral(":/dialogs/") + QLatin1String(name)).pixmap(40);
}
