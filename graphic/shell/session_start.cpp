/*
 * Brings a session up from two documents of the host. The global setup supplies the styles and is
 * answered with an INIT message that carries version and process number. The initial document
 * supplies identity, texts, modes and client variables, after which the settings, the waiting
 * factor and the picture folders are worked out. Later steps read what earlier ones have stored,
 * mostly in initDatas() and GraphicSession::current(), so their order matters.
 */
#include "card_window.h"
#include "common/card/host_variables.h"
#include "common/card/init_datas.h"
#include "common/files/files_and_folders.h"
#include "common/hostlink/host_message.h"
#include "common/images/image_provider.h"
#include "common/log/guarded.h"
#include "common/messages/message_service.h"
#include "common/system/environment.h"
#include "common/system/program_identity.h"
#include "common/system/user_folders.h"
#include "common/text/path_parts.h"
#include "common/text/text_files.h"
#include "common/text/yes_no.h"
#include "common/xml/xml_attributes.h"
#include "communication_log.h"
#include "graphic/card/graphic_session.h"
#include "init_document.h"
#include "local_settings.h"
#include "main_form.h"
#include "platform/native_path.h"
#include "platform/standard_folders.h"
#include "toolkit/core/error.h"

#include <QCoreApplication>

namespace {

// "F(INT;JA_00_01;ACT.GET) …": one of the modules' settings that the host keeps for an environment and a user.
QString configurationFunction(const char *action, const char *module, const SettingsScope &scope)
{
    // One call fills all four places, so a percent sign with a digit in an environment or user is
    // not taken for another place.
    return QStringLiteral("F(INT;JA_00_01;%1) 1(RE;L-;%2) 2(**;;%3) 3(OJ;*USRPRF;%4) 4(**;;**)")
        .arg(QLatin1String(action), QLatin1String(module), scope.environment, scope.user);
}

// Hosts end folders as they like.
QString withSeparator(const QString &folder)
{
    const QString native = platform::NativePath::toNative(folder);
    return native.endsWith(QLatin1Char('/')) ? native : native + QLatin1Char('/');
}

// What an environment has of its own in a folder; empty when it has nothing.
QString ofEnvironment(const QString &folder)
{
    // An empty name must not pass the test below: the path would then be the common folder itself,
    // which would look like the environment's own.
    const QString environment = UI_CleanPathPart(sessionIdentity().environment, true); // from the host
    const QString own = withSeparator(folder) + environment;
    return !environment.isEmpty() && UI_DirectoryExists(own) ? withSeparator(own) : QString();
}

QString besideProgram(const char *folder)
{
    return platform::StandardFolders::program() + QStringLiteral("/../") + QLatin1String(folder);
}

} // namespace

void TMainForm::applyGlobalSetup(const QString &text)
{
    GraphicSession &session = GraphicSession::current();
    // The styles are gathered in a document of their own. If the text cannot be loaded the old
    // styles stay, but the host still gets its INIT message and setupReceived is still emitted.
    if (session.globalSetup.LoadCustomXml(text, true)) {
        XmlDocument styles;
        XmlNode list = styles.setRoot(QStringLiteral("Base")).appendElement(QStringLiteral("Styles"));
        for (const XmlNode &style : session.globalSetup.root().select(QStringLiteral("//Styles/Style")))
            list.appendCopy(style);
        globalStylesNode() = list;
    }
    const ProgramVersions versions = graphicVersions();
    SendToHost(QStringLiteral("|INIT|%1 %2|%3")
                   .arg(versions.version, versions.buildDate)
                   .arg(QCoreApplication::applicationPid()));
    emit setupReceived();
}

void TMainForm::applyInitDocument(const QString &text)
{
    tSchedaDomDocument document;
    if (!document.LoadCustomXml(text, true)) {
        // Without a first valid document there is no session to go on with, so the error goes to
        // the caller. m_initReceived is still false then, and the next document counts as the
        // first again.
        if (!m_initReceived)
            throw toolkit::Error(QStringLiteral("Documento iniziale non valido"));
        LogError(QStringLiteral("TMainForm.SetInitDatas"), QStringLiteral("Documento iniziale non valido"), {});
        return; // the session goes on with what it knows
    }
    guarded("PostInitRes", [&] {
        // Must come first: readConfiguration() asks for the environment and user stored here, and
        // the two steps after it read client variables.
        setInitDatas(InitDocument::read(document.root()));
        readConfiguration();
        WriteComLog(QStringLiteral("***************** INIZIO SESSIONE LOG *****************"),
            QStringLiteral("INITRES RICEVUTO"));
        readServerVariables();
        findPictures();
    });
    m_initReceived = true;
    emit sessionStarted();
    if (!m_line.startFunction.isEmpty())
        SendToHost(HostMessage{.kind = QStringLiteral("ACTION"),
            .function = ResolveClientVariables(m_line.startFunction),
            .objects = {QString(), QString()},
            .end = HostMessage::Open}
                       .toText());
}

void TMainForm::setInitDatas(const InitDocument &start)
{
    initDatas() = start.datas;
    setSessionIdentity({start.datas.SesID, start.datas.User, start.datas.Env});
    UI_InitUserFolders(start.datas.Sys, start.datas.Env, start.datas.User);
    translatedTexts() = start.texts;
    // The language file is read only when the document brought no texts of its own.
    if (!start.hasTexts)
        readLanguageFile(translatedTexts());

    // Comes before the variables are stored, because sharedVariables decides below which way they
    // go: the environment is either sent out, or copied into the session with the host's entries
    // set after it.
    setModes(start.variables);
    GraphicSession &session = GraphicSession::current();
    if (session.modes.sharedVariables) {
        UI_SendEnvironmentVariables();
    } else {
        session.clientVariables = UI_GetEnvironmentList();
        for (const auto &entry : start.variables)
            session.clientVariables.set(entry.name, entry.value);
    }
    const QString version = clientVariable(QStringLiteral("KORVO.VER"));
    // The digits are taken by position: a text such as A5B2 gives version 5 and release 2.
    // Anything shorter than four characters leaves both fields as they are.
    if (version.size() > 3) {
        initDatas().KorvoVersion = version.at(1);
        initDatas().KorvoRelease = version.at(3);
    }
    // Cards may be open already when the host sends its data again.
    for (TFrmScheda *card : Cards())
        card->ShowCaption();
}

void TMainForm::setModes(const tMirvalVariables &variables)
{
    // The comparison is exact, so "yes" in small letters does not switch a mode on.
    const auto is = [&variables](const char *name, const char *value) {
        return variables.value(QString::fromLatin1(name)) == QLatin1String(value);
    };
    const GraphicModes before = GraphicSession::current().modes;
    // Starts from the defaults, so a mode that the host no longer names is switched off again.
    // timeOutFactor and newUserSetups fall back as well, until readServerVariables() sets them.
    GraphicModes modes;
    modes.sharedVariables = is("SHAREMIRVALVARIABLES", "Yes");
    modes.autoRestart = is("*AUTORESTART", "Yes");
    modes.screenshotsToServer = is("SCREENSHOT_METHOD", "SCH");
    // These two stay for the life of the program once they are on.
    modes.favouritesHidden = before.favouritesHidden || is("FAVORITES", "DSK");
    modes.alternativeMenuBar =
        before.alternativeMenuBar || is("MENUBAR_MODE", "SCP_ONLY") || is("MENUBAR_MODE", "MEA_ONLY");
    GraphicSession::current().modes = modes;

    const QString mode = variables.value(QStringLiteral("*MIRVAL_MODE")).toUpper();
    setSilentMode(mode == QLatin1String("MISER") || mode == QLatin1String("MIBCH"));
    WriteComLog(silentMode() ? QStringLiteral("***************** MODALITA' SILENTE ATTIVA *****************")
                             : QStringLiteral("***************** MODALITA' SILENTE NON ATTIVA *****************"),
        QStringLiteral("VARIABILE SILENT: ") + mode);
}

// The host's copy of the settings, or a file of this computer that is meant more precisely.
void TMainForm::readConfiguration()
{
    const SettingsScope session{initDatas().Env, initDatas().User};
    const auto ask = [this](const QString &id, const QString &function, const QString &xml = {}) {
        // With 0 seconds SyncCall() waits for its short time of 4000 ms, whatever the
        // timeOutFactor. A call without an answer gives an empty text, and the program stands
        // still meanwhile.
        return SyncCall({.id = id, .function = function, .xml = xml, .seconds = 0, .trace = true});
    };
    const QString module = QStringLiteral("Kortray");
    tSchedaDomDocument answer;
    XmlDocument settings;
    const bool fromHost =
        answer.LoadCustomXml(ask(QStringLiteral("GETCONFIG"),
                                 configurationFunction("ACT.GET", "GRA_EXD", session) + QStringLiteral(" P(RIS(1))")),
            true);
    const XmlNode list = answer.root().child(QStringLiteral("SecList"));
    if (fromHost && list) {
        // The keys of the answer tell for whom the settings were found, which may be wider than
        // what was asked for: "**" stands for all. The comparison with the file below depends on
        // this scope.
        m_configuration = {
            GetAttributeString(answer.root().selectFirst(QStringLiteral("Key/K1")), QStringLiteral("Codice")),
            GetAttributeString(answer.root().selectFirst(QStringLiteral("Key/K2")), QStringLiteral("Codice"))};
        settings = settingsFromServer(list, module);
    }

    const QString folder =
        platform::NativePath::toNative(platform::StandardFolders::program() + QStringLiteral("/MIRVAL_SET/CFG/EXD/"));
    const SettingsPlace file = findSettingsFile(folder, QStringLiteral("KorTray.xml"), session);
    const QString all = QStringLiteral("**");
    // The file goes first when no scope is known from the host, or when the host's scope is "**"
    // for the user or environment and the file's is not. If the host answered for user "**" and
    // the file belongs to one user, the file is closer.
    const bool fileIsCloser = (m_configuration.environment.isEmpty() && m_configuration.user.isEmpty())
        || (m_configuration.user == all && file.scope.user != all)
        || (m_configuration.environment == all && file.scope.environment != all);
    tSchedaDomDocument local;
    // Emptying the settings makes the next test try the file. The same test also tries it when the
    // host sent no list.
    if (fileIsCloser)
        settings = XmlDocument();
    if (!settings.root() && local.LoadCustomXml(UI_LoadTextFromFile(file.path), true)) {
        settings = local;
        m_configuration = file.scope;
        // Hands the file's settings to the host under the file's own scope, not the session's, so
        // that settings meant for all users are not stored for one.
        ask(QStringLiteral("SETCONFIG"), configurationFunction("ACT.SAV", "GRA_EXD", file.scope),
            settingsForServer(settings, module));
    }
    m_mostCards = applyLocalSettings(settings);
    ask(QStringLiteral("GETCONFIG2"),
        configurationFunction("ACT.GET", "GRA_EMU", session) + QStringLiteral(" P(RIS(1))"));
}

void TMainForm::readServerVariables()
{
    GraphicModes &modes = GraphicSession::current().modes;
    // A missing or unreadable number converts to 0. Without the lower bound of 1, SyncCall() would
    // multiply its seconds by 0 and cut each timed wait to the short one.
    modes.timeOutFactor = std::max(1, clientVariable(QStringLiteral("TMW.MUL")).toInt());
    const QString newSetups = clientVariable(QStringLiteral("ENABLENEWSETUP"));
    modes.newUserSetups = UI_YesToBool(newSetups) || newSetups == QLatin1String("1");
}

// An environment may have pictures and icons of its own.
void TMainForm::findPictures()
{
    QString pictures;
    // The first variable that is filled wins: IMG.002 counts only while IMG.001 is empty. A folder
    // named this way is taken without looking whether it exists.
    for (const char *level : {"IMG.001", "IMG.002", "IMG.003"}) {
        if (pictures.isEmpty())
            pictures = clientVariable(QString::fromLatin1(level));
    }
    if (pictures.isEmpty()) {
        const QString given = clientVariable(QStringLiteral("*IMAGE_PATH"));
        // The environment's own folder is preferred, below the given path or else below
        // MIRVAL_IMG. A given path that has no such folder serves itself if it exists; for
        // MIRVAL_IMG there is no such second choice, and DirImage stays as it was.
        pictures = ofEnvironment(given.isEmpty() ? besideProgram("MIRVAL_IMG") : given);
        if (pictures.isEmpty() && !given.isEmpty() && UI_DirectoryExists(given))
            pictures = given;
    }
    TUIGetImage &images = TUIGetImage::shared();
    if (!pictures.isEmpty())
        images.DirImage = withSeparator(pictures);
    // The folder already ends in a separator here, since ofEnvironment() adds it; for pictures it
    // may come straight from a variable.
    if (const QString icons = ofEnvironment(besideProgram("MIRVAL_ICO")); !icons.isEmpty())
        images.DirIcon = icons;
}
