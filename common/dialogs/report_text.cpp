/*
 * Puts the words of a report together. reportText finds the text for a code, with a built-in
 * Italian one as the default, and the subject and the lines of the report are made from such texts
 * and from facts about program and machine. The lines come back without line ends; whoever sends
 * or saves them joins them.
 */
#include "report_text.h"

#include "common/system/environment.h"
#include "common/system/program_identity.h"
#include "common/text/translated_texts.h"
#include "error_report.h"
#include "platform/native_path.h"
#include "toolkit/core/format_settings.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QHash>
#include <QSysInfo>

namespace {

// The table is built at the first call, so it does not depend on the order in which static objects
// are made. A new code needs a row here, or its default is an empty string.
const QHash<QString, QString> &italianTexts()
{
    // "Segnalazione" stands under DLP.0058, DLP.0060 and DLP.0079, because translations are looked
    // up by code and may differ.
    static const QHash<QString, QString> texts = {
        {QStringLiteral("DLP.0040"), QStringLiteral("Salva")},
        {QStringLiteral("DLP.0057"), QStringLiteral("Errore del programma")},
        {QStringLiteral("DLP.0058"), QStringLiteral("Segnalazione")},
        {QStringLiteral("DLP.0059"), QStringLiteral("Errore")},
        {QStringLiteral("DLP.0060"), QStringLiteral("Segnalazione")},
        {QStringLiteral("DLP.0061"), QStringLiteral("Nessun errore: segnalazione dell'utente")},
        {QStringLiteral("DLP.0062"), QStringLiteral("Si \u00e8 verificato un errore inatteso.")},
        {QStringLiteral("DLP.0063"), QStringLiteral("Una segnalazione")},
        {QStringLiteral("DLP.0064"), QStringLiteral("aiuta l'assistenza")},
        {QStringLiteral("DLP.0065"), QStringLiteral("a risolvere il problema.")},
        {QStringLiteral("DLP.0066"), QStringLiteral("Contiene i registri del programma")},
        {QStringLiteral("DLP.0067"), QStringLiteral("e l'immagine della finestra.")},
        {QStringLiteral("DLP.0068"), QStringLiteral("Descrivere qui sotto che cosa si stava facendo.")},
        {QStringLiteral("DLP.0069"), QStringLiteral("\"Salva\" conserva la segnalazione in una cartella.")},
        {QStringLiteral("DLP.0070"), QStringLiteral("Descrizione")},
        {QStringLiteral("DLP.0071"), QStringLiteral("Destinatari")},
        {QStringLiteral("DLP.0072"), QStringLiteral("Invia")},
        {QStringLiteral("DLP.0073"), QStringLiteral("Invia la segnalazione per posta elettronica")},
        {QStringLiteral("DLP.0074"), QStringLiteral("Salva la segnalazione in una cartella")},
        {QStringLiteral("DLP.0075"), QStringLiteral("Chiudi")},
        {QStringLiteral("DLP.0076"), QStringLiteral("Chiude senza inviare")},
        {QStringLiteral("DLP.0077"), QStringLiteral("Invio in corso")},
        {QStringLiteral("DLP.0078"), QStringLiteral("Salvataggio in corso")},
        {QStringLiteral("DLP.0079"), QStringLiteral("Segnalazione")},
        {QStringLiteral("DLP.0080"), QStringLiteral("Data")},
        {QStringLiteral("DLP.0081"), QStringLiteral("Ora")},
        {QStringLiteral("DLP.0082"), QStringLiteral("Sistema")},
        {QStringLiteral("DLP.0083"), QStringLiteral("Dominio")},
        {QStringLiteral("DLP.0084"), QStringLiteral("Computer")},
        {QStringLiteral("DLP.0085"), QStringLiteral("Utente")},
        {QStringLiteral("DLP.0308"), QStringLiteral("Modulo grafico")},
        {QStringLiteral("DLP.0309"), QStringLiteral("Programma")},
        {QStringLiteral("DLP.0315"), QStringLiteral("L'invio non \u00e8 riuscito: la segnalazione viene salvata.")},
    };
    return texts;
}

// One call of arg() fills all four places at once, so a "%1" inside a version would stay as it is.
// With DLP.0309 and version "2.1" the line starts with "Programma 2.1 Data: ", followed by the
// build date.
QString versionLine(const char *code, const ProgramVersions &versions)
{
    return QStringLiteral("%1 %2 %3: %4")
        .arg(reportText(code), versions.version, reportText("DLP.0080"), versions.buildDate);
}

} // namespace

QString reportText(const char *code)
{
    const QString key = QLatin1String(code);
    return translatedTexts().GetStringByNameDef(key, italianTexts().value(key));
}

// The program's path follows the subject without a blank, as in "Crash[path]"; an empty subject
// leaves only the part in brackets.
QString reportSubject(const ErrorReportRequest &request)
{
    const QString program = platform::NativePath::toStored(QCoreApplication::applicationFilePath());
    return request.subject + QLatin1Char('[') + program + QLatin1Char(']');
}

QStringList reportLines(const ErrorReportRequest &request, const QString &description)
{
    // Taken once, so that date and time belong to the same moment even around midnight.
    const QDateTime now = QDateTime::currentDateTime();
    const QString rule(76, QLatin1Char('='));
    // Three blocks, each closed by a rule: time, versions, machine and user. The blanks before "="
    // are fixed: "Data =" and "Ora  =" both have the sign in the sixth column, and a translation
    // of another length shifts it.
    QStringList lines = {
        reportText("DLP.0080") + QStringLiteral(" = ") + now.toString(QStringLiteral("dd-MM-yyyy")),
        reportText("DLP.0081") + QStringLiteral("  = ") + now.toString(QStringLiteral("HH:mm:ss")),
        rule,
        versionLine("DLP.0308", graphicVersions()),
        versionLine("DLP.0309", programVersions()),
        rule,
        reportText("DLP.0082") + QStringLiteral("= ") + QSysInfo::prettyProductName(),
        reportText("DLP.0083") + QStringLiteral("  = ") + UI_GetUserDomain(),
        reportText("DLP.0084") + QStringLiteral("   = ") + UI_GetComputerName(),
        reportText("DLP.0085") + QStringLiteral("  = ") + UI_GetUserName(),
        rule,
    };
    // The description is split because the lines are later joined with "\r\n"; left whole, it
    // would keep bare "\n" inside. An empty description still adds one empty line, and without
    // information of the program two rules follow each other.
    return lines + request.information + QStringList{rule} + description.split(QLatin1Char('\n'));
}
