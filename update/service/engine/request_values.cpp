#include "request_values.h"

#include "toolkit/core/error.h"
#include "update/common/service_names.h"

using namespace Qt::StringLiterals;

namespace {

bool beginsWithOneOf(const QString &text, const QString &letters)
{
    const QString flag = text.trimmed().toUpper();
    return !flag.isEmpty() && letters.contains(flag.front());
}

} // namespace

bool RequestValues::saysYes(QLatin1String name) const
{
    return beginsWithOneOf(text(name), u"S1TV"_s);
}

bool RequestValues::saysNo(QLatin1String name) const
{
    return beginsWithOneOf(text(name), u"N0F"_s);
}

int RequestValues::number(QLatin1String name) const
{
    bool isNumber = false;
    const int number = text(name).trimmed().toInt(&isNumber);
    if (!isNumber)
        throw toolkit::Error(u"'"_s + text(name) + u"' is not a valid integer value"_s);
    return number;
}

AnswerValues answerWith(const StepResult &result)
{
    return {{ServiceNames::response, result.done ? ServiceNames::ok : ServiceNames::failed},
        {ServiceNames::responseText, result.text}};
}
