/*
 * Judges a variant by its stored type whether it counts as empty; types without a case of their
 * own go by isNull().
 */
#include "empty_values.h"

#include <QDateTime>

bool UI_Empty(const QVariant &value)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
        return true;
    case QMetaType::QString:
        // A text of blanks counts as empty, the text "0" does not.
        return value.toString().trimmed().isEmpty();
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::LongLong:
    case QMetaType::ULongLong:
    case QMetaType::Double:
        return value.toDouble() == 0;
    case QMetaType::QDate:
    case QMetaType::QDateTime:
        return !value.toDateTime().isValid();
    default:
        return value.isNull();
    }
}
