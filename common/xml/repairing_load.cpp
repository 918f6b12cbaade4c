/*
 * Loads a text in steps that go further each time: as it is, with mended tags, then with refused
 * characters replaced. Each replacement relies on the error that the document kept from the load
 * just before, so text and error must belong together. When nothing helps, the user may look at
 * the text as it came, written to a temporary file.
 */
#include "repairing_load.h"

#include "common/messages/message_service.h"
#include "platform/standard_folders.h"
#include "toolkit/core/error.h"

#include <QTemporaryFile>

namespace {

constexpr qsizetype LargeText = 50000; // characters: repairing it can take long
constexpr int MostReplacements = 5;
const QString ErrorCaption = QStringLiteral("Errore nel documento Xml");

bool mayRepair(const QString &text)
{
    // In silent mode a large text is repaired without a question.
    if (text.size() <= LargeText || silentMode())
        return true;
    const QString question = QStringLiteral(
        "Sono presenti errori nel documento Xml.\r\nE' possibile tentare una operazione di correzione (potrebbe "
        "richiedere molto tempo)\r\n\r\nContinuare?");
    return MessageService::current().ask({question, ErrorCaption, QStringLiteral("S\u00ec"), true, true})
        == MessageService::Yes;
}

bool loadWithReplacements(XmlDocument &document, QString text)
{
    // Expects that the document has just refused this very text. Each round replaces at the
    // reported offset and loads again, which sets the offset for the next round.
    for (int attempt = 0; attempt < MostReplacements; ++attempt) {
        if (!replaceRefused(text, document.error().offset))
            return false;
        if (document.load(text))
            return true;
    }
    return false;
}

// With a line break behind each tag, so that viewers show it in lines.
QString saveForViewing(const QString &text)
{
    QTemporaryFile file(platform::StandardFolders::temporary() + QStringLiteral("/document-XXXXXX.xml"));
    // The file is opened for viewing after this function has returned, so it must not vanish with
    // the object.
    file.setAutoRemove(false);
    const QByteArray bytes =
        "\xef\xbb\xbf" + QString(text).replace(QLatin1String(">"), QLatin1String(">\r\n")).toUtf8();
    // The flush brings out write errors that buffering would hide until the file is closed.
    if (!file.open() || file.write(bytes) != bytes.size() || !file.flush())
        throw toolkit::Error(file.errorString());
    return file.fileName();
}

void offerToView(const QString &text, const QString &firstError, const RepairRules &rules)
{
    if (silentMode())
        return;
    const QString question =
        rules.caption + QStringLiteral("\r\n") + firstError + QStringLiteral("\r\n\r\n") + rules.question;
    MessageService &service = MessageService::current();
    if (service.ask({question, rules.caption, rules.yesCaption, true, true}) == MessageService::Yes)
        service.openDocument(saveForViewing(text));
}

} // namespace

QString parseErrorText(const XmlError &error, bool withSource)
{
    const QString lineEnd = QStringLiteral("\r\n");
    // URL stays empty, as XmlError has no field for it. After a good load the text shows code 0
    // and FilePos -1.
    QString text = QStringLiteral("ErrorCode: ") + QString::number(error.code) + lineEnd + QStringLiteral("URL: ")
        + lineEnd + QStringLiteral("Reason: ") + error.reason + lineEnd + QStringLiteral("Line: ")
        + QString::number(error.line) + lineEnd + QStringLiteral("LinePos: ") + QString::number(error.column) + lineEnd
        + QStringLiteral("FilePos: ") + QString::number(error.offset) + lineEnd + QString(42, QLatin1Char('-'))
        + lineEnd;
    if (withSource)
        text += QStringLiteral("SrcText: ") + error.sourceLine + lineEnd;
    return text;
}

bool loadRepairing(XmlDocument &document, const QString &text, const RepairRules &rules)
{
    if (text.isEmpty())
        return false;
    if (document.load(text))
        return true;
    // Taken now, since each further load overwrites the document's error.
    const QString firstError = parseErrorText(document.error(), false);
    if (mayRepair(text)) {
        const QString repaired = repairTags(text, rules.names);
        if (document.load(repaired))
            return true;
        if (loadWithReplacements(document, repaired)) {
            rules.characterReplaced(firstError);
            return true;
        }
    }
    offerToView(text, firstError, rules);
    return false;
}
