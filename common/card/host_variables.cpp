/*
 * Reads and writes the host's variables through the callbacks in hostRequests(). A read goes from
 * GetMirVariable to askHost, which chooses the function and the waiting time by the form of the
 * name. A reference to a function takes a second step, in which runService runs what the host
 * answered. Writes go out through commandFun, which does not wait.
 */
#include "host_variables.h"

#include "common/functions/function_groups.h"
#include "common/messages/message_service.h"
#include "common/system/environment.h"
#include "common/text/fields.h"
#include "host_requests.h"

#include <QStringList>

namespace {

constexpr int ReferenceSeconds = 8;
constexpr int FunctionSeconds = 120;

// "IMG:J1;FUN;F(EXB;X;Y)" asks for the result of a function; other texts give none.
QString functionOfReference(const QString &name)
{
    // In "IMG:J1;FUN;F(EXB;X;Y)" the first four characters are skipped to reach "J1". The other
    // fields are counted over the whole name, so field 2 is "FUN" and field 3 the function, whose
    // first part "EXB" is the component.
    const QString type = UI_ExtractString(name.mid(4), 1, u';');
    const QString function = UI_ExtractString(name, 3, u';', true);
    const QString component = UI_ExtractString(GetFunctionKeyValue(function, QStringLiteral("F")), 1, u';');
    const bool isFunction = type == u"J1" && UI_ExtractString(name, 2, u';') == u"FUN";
    return isFunction && UI_IsServerFunctionComponent(component) ? function : QString();
}

QString runService(const QString &answer)
{
    const auto &run = hostRequests().callServiceInternal;
    // Without an answer there is no service to run, and calling an empty std::function would
    // throw.
    if (answer.isEmpty() || !run)
        return {};
    try {
        return run(answer);
    } catch (const std::exception &) {
        return {};
    }
}

QString askHost(const QString &name)
{
    const tSyncCall &ask = hostRequests().syncCall;
    HostRequest request;
    // "|" and "=" are taken out of the id only; the function below still carries the name
    // unchanged.
    request.id = QStringLiteral("GETVARIABLE_") + QString(name).remove(u'|').remove(u'=');
    request.function = QStringLiteral("F(INT;JA_00_20;VAR.GET) 1(J1;VAR;") + name + u')';
    // This test comes first, so a name with "__" in front is not read as a reference, even with
    // ":" in fourth place.
    if (name.startsWith(QLatin1String("__"))) {
        request.seconds = FunctionSeconds;
    } else if (name.size() > 3 && name.at(3) == u':') {
        const QString function = functionOfReference(name);
        if (!function.isEmpty()) {
            // The function replaces VAR.GET, and the host's answer is a service still to be run,
            // not yet the value.
            request.function = function;
            request.seconds = FunctionSeconds;
            return runService(ask(request));
        }
        // Other references, such as "IMG:" with an object that is no function, remain a VAR.GET
        // but with a short wait.
        request.id.prepend(QLatin1String("I_"));
        request.seconds = ReferenceSeconds;
    }
    return ask(request);
}

bool isEmptyAnswer(const QString &answer)
{
    const QString declaration = QStringLiteral("<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?>");
    // The comparison is exact: an empty root counts as no value only with this declaration and at
    // most one line break after it.
    return answer == u"*BLANK" || answer == declaration + QStringLiteral("\n<UiKorvo/>")
        || answer == declaration + QStringLiteral("<UiKorvo/>");
}

} // namespace

bool UI_IsServerFunctionComponent(const QString &component)
{
    static const QStringList components = {"EXB", "EXA", "EXF", "IML", "IMG", "LAB", "OCX", "TRE", "TRA", "HTM", "G18",
        "PDF", "INP", "TXT", "SEM", "GAU", "EXD", "BTN", "VIR", "EXE", "DEV"};
    return components.contains(component);
}

void GetMirVariable(const QString &name, QString &value)
{
    if (!hostRequests().syncCall) {
        value.clear();
        return;
    }
    try {
        // The answer is kept apart until askHost has returned, so an exception from it leaves the
        // value untouched.
        const QString answer = askHost(name);
        value = isEmptyAnswer(answer) ? QString() : answer;
    } catch (const std::exception &) {
        // The caller goes on with what he had.
    }
}

void SetMirVariable(const QString &name, const QString &value)
{
    const tSyncCall &send = hostRequests().commandFun;
    if (!send)
        return;
    try {
        // The name is sent in capitals here, while GetMirVariable sends it as given.
        send({.id = QStringLiteral("SETVARIABLE"),
            .function = QStringLiteral("F(INT;JA_00_20;VAR.SET) 1(J1;VAR;") + name.toUpper() + u')',
            .xml = value});
    } catch (const std::exception &) {
        // The exception ends here, so UI_SendEnvironmentVariables goes on with the next variable.
        UI_ShowMessage(QStringLiteral("SETVARIABLE"));
    }
}

void UI_SendEnvironmentVariables()
{
    for (const NamedValues::Entry &variable : UI_GetEnvironmentList())
        SetMirVariable(variable.name, variable.value);
}
