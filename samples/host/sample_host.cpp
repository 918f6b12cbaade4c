/*
 * Answers KorTray's messages, which are fields parted by bars, with the kind in the second field.
 * A message is recorded, told to the listener, offered to the intercept handler and then handed to
 * the method for its kind. Replies go through one queue in the peer, so KorTray gets them in the
 * order of the calls to send(). Open cards are known by stack codes such as "0-2", and the map of
 * callers gives the way back.
 */
#include "sample_host.h"

namespace {

// Fields of a message, counted from 1 at the empty one before the first bar.
QString field(const QStringList &fields, int n)
{
    // "|INIT|x" splits into "", "INIT" and "x", so field 2 is "INIT". A field beyond the end is
    // empty.
    return fields.value(n - 1).trimmed();
}

// The first object is named by the message or by the function itself.
BusinessObject objectOf(const QStringList &fields, const FunctionText &function)
{
    const QString kind = field(fields, 4);
    if (kind.isEmpty())
        return function.objects.value(1);
    // The kind joins type and parameter: "CNCLI" becomes "CN" and "CLI", as the type takes the
    // first two characters.
    return {kind.left(2), kind.mid(2), field(fields, 5)};
}

// A card called from "0-1" is "0-2": same stack, one level higher.
QString levelAbove(const QString &stackCode)
{
    const QStringList parts = stackCode.split(QLatin1Char('-'));
    return parts.value(0) + QLatin1Char('-') + QString::number(parts.value(1).toInt() + 1);
}

QString shortened(const QString &text)
{
    // A text of 1000 characters is told as its first 300 on one line, followed by its full size;
    // the message itself is sent unshortened.
    constexpr int Longest = 300;
    QString line = text.left(Longest);
    line.replace(QLatin1Char('\n'), QLatin1Char(' ')).remove(QLatin1Char('\r'));
    return text.size() > Longest ? line + QStringLiteral(" … (%1 characters)").arg(text.size()) : line;
}

} // namespace

QString SampleHost::defaultDocuments()
{
    // The environment variable takes the place of the folder that was set when the program was
    // built.
    return qEnvironmentVariable("KORVO_SAMPLE_DOCUMENTS", QStringLiteral(SAMPLE_DOCUMENTS));
}

SampleHost::SampleHost(const Options &options)
    : m_options(options)
    , m_documents(options.documents)
    , m_peer(options.ownPort, [this](const QString &message) { receive(message); })
{
    // The peer already listens here, but receive() runs from the event loop, after the members
    // declared behind the peer have been made.
    m_peer.setGraphicPort(options.graphicPort);
}

void SampleHost::send(const QString &message)
{
    if (m_options.tell)
        m_options.tell(QStringLiteral("<- ") + shortened(message));
    m_peer.send(message);
}

void SampleHost::receive(const QString &message)
{
    // Recorded before the handler is asked, so that tests also find the messages they answer
    // themselves.
    m_received << message;
    if (m_options.tell)
        m_options.tell(QStringLiteral("-> ") + shortened(message));
    if (intercept && intercept(message))
        return;

    const QStringList fields = message.split(QLatin1Char('|'));
    const QString kind = field(fields, 2);
    // This has to come before the test for the prefix "SCO[", which would treat the setup as a
    // section. A kind that no branch knows gets no answer.
    if (kind == QLatin1String("SCO[SETUP]"))
        send(QStringLiteral("|SCO[SETUP]|") + m_documents.file(QStringLiteral("setup.xml")));
    else if (kind == QLatin1String("INIT"))
        send(QStringLiteral("|INITRES|") + m_documents.file(QStringLiteral("init.xml")));
    else if (kind.startsWith(QLatin1String("SXM[")))
        answerCall(fields);
    else if (kind.startsWith(QLatin1String("SCO[")))
        answerSection(fields);
    else if (kind == QLatin1String("ACTION"))
        runAction(fields);
    else if (kind == QLatin1String("UNDO"))
        goBack(fields);
    else if (kind == QLatin1String("POPUP"))
        openPopup(fields);
    else if (kind == QLatin1String("HALT"))
        send(QStringLiteral("|EXIT|"));
}

void SampleHost::answerCall(const QStringList &fields)
{
    // The reply repeats the call's id from field 2. The answer is queued before the first card, so
    // KorTray has its configuration when the card arrives.
    const QString answer = callAnswer(field(fields, 2), FunctionText(field(fields, 3)));
    // KorTray stands still until it has an answer: what we do not know is empty, written "*".
    send(QLatin1Char('|') + field(fields, 2) + QLatin1Char('|') + (answer.isEmpty() ? QStringLiteral("*") : answer));

    // With its configuration KorTray is ready for the first card.
    if (field(fields, 2).startsWith(QLatin1String("SXM[GETCONFIG2")) && !m_options.firstCard.isEmpty())
        openCard(m_options.firstCard, {}, QStringLiteral("0-0"));
}

QString SampleHost::callAnswer(const QString &id, const FunctionText &function) const
{
    // The brace belongs to the test: it keeps "SXM[GETCONFIG2" out, which is answered from the
    // data documents below.
    if (id.startsWith(QLatin1String("SXM[GETCONFIG{")))
        return m_documents.file(QStringLiteral("configuration.xml"));
    if (function.service == QLatin1String("JA_SEARCH") && function.method == QLatin1String("DEC"))
        return m_documents.description(function.objects.value(1));
    return m_documents.data(function);
}

void SampleHost::answerSection(const QStringList &fields)
{
    // Unlike a call, a section without data is answered with an empty document, not with "*".
    QString data = m_documents.data(FunctionText(field(fields, 3)));
    if (data.isEmpty())
        data = QStringLiteral("<?xml version=\"1.0\" encoding=\"UTF-8\"?><UiKorvo><Service/></UiKorvo>");
    send(QLatin1Char('|') + field(fields, 2) + QLatin1Char('|') + data);
}

void SampleHost::runAction(const QStringList &fields)
{
    const FunctionText function(field(fields, 3));
    const QString caller = field(fields, 14);
    if (function.program == QLatin1String("EXD")) {
        // For "*SCO" the card's name is the code of object 2. Otherwise service and method form
        // it, such as "DEMO_02.CLI".
        const bool byName = function.service == QLatin1String("*SCO");
        openCard(byName ? function.objects.value(2).code : function.documentName(), objectOf(fields, function), caller);
    }
    // Sent for other programs than EXD too, and when no card was found. After an opened card it
    // follows in the queue.
    send(QStringLiteral("|HIDE|%1|OFF||").arg(caller));
}

void SampleHost::openCard(const QString &name, const BusinessObject &object, const QString &callerStackCode)
{
    const QString stackCode = levelAbove(callerStackCode);
    const QString card = m_documents.card(name, object, stackCode, callerStackCode);
    if (card.isEmpty()) {
        if (m_options.tell)
            m_options.tell(QStringLiteral("There is no card named ") + name);
        return;
    }
    // Opening from "0-1" stores "0-2" with caller "0-1" for goBack(). Another card opened at the
    // same level replaces the entry.
    m_callers[stackCode] = callerStackCode;
    send(card);
}

void SampleHost::goBack(const QStringList &fields)
{
    const QString left = field(fields, 3);
    // Leaving "0-2" sends UNDO for "0-1", then HIDE for "0-2" with "0-1" as its caller. A card
    // that is not in the map goes back to "0-1".
    const QString caller = m_callers.value(left, QStringLiteral("0-1"));
    send(QStringLiteral("|UNDO|%1||").arg(caller));
    send(QStringLiteral("|HIDE|%1|ON|%2|").arg(left, caller));
}

void SampleHost::openPopup(const QStringList &fields)
{
    QString menu = m_documents.file(QStringLiteral("popup.xml"));
    // The object comes from KorTray as plain text and has to be escaped before it goes into the
    // menu's XML.
    menu.replace(QLatin1String("{{T1}}"), field(fields, 3).toHtmlEscaped())
        .replace(QLatin1String("{{P1}}"), field(fields, 4).toHtmlEscaped())
        .replace(QLatin1String("{{K1}}"), field(fields, 5).toHtmlEscaped());
    send(QStringLiteral("|POPUP|") + menu);
}
