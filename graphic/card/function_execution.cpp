#include "common/card/object_types.h"
#include "common/desktop/keyboard.h"
#include "common/functions/function_groups.h"
#include "common/functions/function_keys.h"
#include "common/hostlink/host_message.h"
#include "common/log/guarded.h"
#include "common/text/dates_and_times.h"
#include "graphic/shell/card_window.h"
#include "graphic/shell/request_counters.h"
#include "graphic_session.h"
#include "section_lookup.h"
#include "section_page.h"
#include "toolkit/core/liveness.h"
#include "toolkit/desktop/desktop_services.h"
#include "window_numbers.h"

#include <QUuid>

using toolkit::isAlive;

namespace {

void replaceFirst(QString &text, const QString &before, const QString &after)
{
    if (const qsizetype at = text.indexOf(before); at >= 0)
        text.replace(at, before.size(), after);
}

QString group(const QString &function, const char *key)
{
    return GetFunctionKeyValue(function, QString::fromLatin1(key));
}

void removeGroup(QString &function, const QString &key)
{
    const QString value = GetFunctionKeyValue(function, key);
    replaceFirst(function, key + QLatin1Char('(') + value + QLatin1Char(')'), {});
}

// A function on its way to the host.
class FunctionRun
{
public:
    FunctionRun(
        TFrmScheda &card, const QString &function, const QString &cargo, tSchedaTabSheet *page, const ObjectKey &object)
        : m_card(card)
        , m_function(function)
        , m_cargo(cargo)
        , m_page(page)
        , m_object(object)
    {
    }

    void complete(const EventTargets &targets)
    {
        addKeyState();
        addNotifyCodes(targets);
        moveInputToCargo();
    }

    // A function with a wait group answers; Ctrl alone turns it into an ordinary action.
    bool waits() const { return !waitGroup().isEmpty() && m_explicitKeys != QLatin1String("010"); }

    QString waitForAnswer()
    {
        const QString answer = m_card.GetSynchronousXml(
            {.function = m_function, .xml = m_cargo, .objects = {m_object}, .type = strDirect, .lock = false});
        const QString variable = group(waitGroup(), "VAR");
        GraphicSession &session = GraphicSession::current();
        if (!variable.isEmpty() && !variable.startsWith(QLatin1String("__")) && !session.modes.sharedVariables)
            session.clientVariables.set(variable, answer);
        return answer;
    }

    void send()
    {
        GraphicSession &session = GraphicSession::current();
        session.popupAnswerTarget = session.lastActionSender = m_card.handle();
        HostMessage message{.kind = QStringLiteral("ACTION"),
            .function = m_function,
            .objects = {m_object.type + m_object.parameter, m_object.code},
            .stackCode = m_card.gCodFinestra,
            .payload = m_cargo,
            .end = m_cargo.isEmpty() ? HostMessage::Open : HostMessage::ClosingBar};
        if (m_function.contains(QLatin1String("TO(*REQ)")))
            message.kind = expectActions();
        else if (session.display.reloadInPlace && callsTheCardItself())
            m_function += QStringLiteral(" G(SFI)");

        if (!m_function.contains(QLatin1String("G(SFI)")))
            session.host->SendToHost(message.toText());
        else
            m_card.RefreshForm(m_cargo.isEmpty() ? m_function : m_function + QStringLiteral(" INPUT(%1)").arg(m_cargo));
    }

private:
    void addKeyState()
    {
        const QString held = UI_GetShiftStateText();
        m_explicitKeys = group(m_function, "K").trimmed();
        if (m_explicitKeys.isEmpty()) {
            m_function = m_function.trimmed() + QStringLiteral(" K(") + held + QLatin1Char(')');
            return;
        }
        for (qsizetype i = 0; i < std::min<qsizetype>(3, m_explicitKeys.size()); ++i) {
            if (m_explicitKeys.at(i) == QLatin1Char('0'))
                m_explicitKeys[i] = held.at(i);
        }
        m_function = SetFunctionKeyValue(m_function, QStringLiteral("K"), m_explicitKeys);
    }

    // Which sections want to be loaded again when the user comes back from the called card.
    void addNotifyCodes(const EventTargets &targets)
    {
        if (m_function.contains(QLatin1String("NOTIFY(")) || m_function.contains(QLatin1String("TO(*REQ)")))
            return;
        QString codes = isAlive(m_page) ? m_page->TargetsOnEvent->GetNotifyCodes() : QString();
        if (codes.isEmpty() && targets)
            codes = targets->GetNotifyCodes();
        if (!codes.isEmpty())
            m_function += QStringLiteral(" NOTIFY(") + codes + QLatin1Char(')');
    }

    void moveInputToCargo()
    {
        const QString input = group(m_function, "INPUT");
        if (input.isEmpty())
            return;
        removeGroup(m_function, QStringLiteral("INPUT"));
        m_cargo = QString(m_cargo + QLatin1Char(' ') + input).trimmed();
    }

    QString waitGroup() const { return group(m_function, "W"); }

    // The answer is a list of actions for this section.
    QString expectActions()
    {
        const QString id =
            RequestId{m_card.handle(), AnswerForSection, QUuid::createUuid().toString().toUpper()}.toText();
        m_card.requests().add({.fID = id,
            .fSheet = m_page,
            .fForSheet = isAlive(m_page),
            .fProce = &TFrmScheda::CostruisciItem,
            .fItemName = QStringLiteral("VIR")});
        m_card.counters().sent();
        return id;
    }

    bool callsTheCardItself() const
    {
        const TRecF called = ParseFunzione(m_function);
        const TRecF &own = m_card.RecF;
        if (called.Programma != QLatin1String("EXD") || !called.G.isEmpty() || called.Programma != own.Programma
            || called.Funzione != own.Funzione || called.Metodo != own.Metodo)
            return false;
        return std::equal(called.objects.begin(), called.objects.end(), own.objects.begin(),
            [](const ObjectKey &a, const ObjectKey &b) { return a.type == b.type; });
    }

    TFrmScheda &m_card;
    QString m_function;
    QString m_cargo;
    const QPointer<tSchedaTabSheet> m_page;
    const ObjectKey m_object;
    QString m_explicitKeys;
};

} // namespace

QString TFrmScheda::ExecuteFunction(const QString &written, const QString &cargo, tSchedaTabSheet *page,
    const ObjectKey &given, const EventTargets &targets)
{
    if (written.trimmed().isEmpty() || written.trimmed() == QLatin1String("*NONE"))
        return {};
    return guarded("tFrmScheda.ExecuteFunction", QStringLiteral("Generico"), gCodFinestra, [&]() -> QString {
        QString function = SolveFormula(written, page, ttText);
        if (function.trimmed().isEmpty())
            return {};
        if (isAlive(page)) {
            const tSchedaTabSheet *host = GetParentSchedaScrollBox(page);
            replaceFirst(function, QStringLiteral("*SCHEDA"), host ? host->Title : page->Title);
            replaceFirst(function, QStringLiteral("*SELF"), page->Title);
        }
        if (ExecuteVirtualFunction(function, {}, page))
            return {};
        if (const int key = UI_FunctionKeyToVK(function)) {
            pressFunctionKey(key);
            return {};
        }
        ObjectKey object = given.isBlank() ? RecF.object(1) : given;
        if (UI_IsDateType(object.type + object.parameter))
            object.code = UI_DisplayDateToServer(object.code, object.type + object.parameter, false);

        FunctionRun run(*this, function, cargo, page, object);
        run.complete(targets);
        if (run.waits())
            return run.waitForAnswer();
        run.send();
        return {};
    });
}

// What a double click does where no target says otherwise: a file opens, an object shows its card.
void TFrmScheda::ExecuteDefaultDblClick(const ObjectKey &object, tSchedaTabSheet *page)
{
    if (object.type == QLatin1String("J1") && object.parameter == QLatin1String("PATHFILE")) {
        if (!object.code.isEmpty())
            toolkit::DesktopServices::current().openFile(object.code);
        return;
    }
    ExecuteFunction(
        QStringLiteral("F(EXD;*SCO;) 1(%1;%2;%3)").arg(object.type, object.parameter, object.code), {}, page, {}, {});
}
