// Precompiled for each library: what nearly all of its files include. Files still name what they use.
#pragma once

#include <QHash>
#include <QList>
#include <QObject>
#include <QPointer>
#include <QString>
#include <QStringList>
#include <QVariant>
#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#ifdef QT_WIDGETS_LIB
#include <QIcon>
#include <QMouseEvent>
#include <QPainter>
#include <QWidget>
#endif
