#pragma once

#include "update/common/service_message.h"
#include "update/service/operations/step_result.h"

// Reads the values of one request; a missing text is empty.
class RequestValues
{
public:
    explicit RequestValues(const ServiceMessage &request)
        : m_values(request.values)
    {
    }

    QString text(QLatin1String name) const { return m_values.value(name); }
    // There are two rules for flags: one is false unless the client says yes, the other true unless he says no.
    bool saysYes(QLatin1String name) const;
    bool saysNo(QLatin1String name) const;
    // Raises toolkit::Error for anything but a number.
    int number(QLatin1String name) const;

private:
    QMap<QString, QString> m_values;
};

using AnswerValues = QMap<QString, QString>;

AnswerValues answerWith(const StepResult &result);
