#pragma once

#include "common/card/sheet_types.h"

#include <QString>
#include <functional>

class QWidget;

// What a section can show: one row a component, by the tag that documents name it with.
struct ComponentKind
{
    QString tag;
    tSheetType type;
    std::function<QWidget *(QWidget *page)> make; // an iSchedaComponent
};

// None for a tag that nothing is built for: its section says so in a label.
const ComponentKind *findComponentKind(const QString &tag);
