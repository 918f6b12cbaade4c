/*
 * Keeps the tray icon and its menu in step with the start of the session. The constructor shows
 * the grey icon with a hidden close entry, showReady() changes icon and tip, and showSession()
 * rebuilds the menu from initDatas(), which must be filled by then. The close entry is one object
 * that lives through each rebuild.
 */
#include "start_form.h"

#include "common/card/init_datas.h"
#include "common/text/translated_texts.h"
#include "graphic/card/graphic_session.h"

#include <QApplication>

// Outside the nameless namespace, where the resource's initialiser would not be found.
static QIcon programIcon(const char *name)
{
    Q_INIT_RESOURCE(shell_icons);
    return QIcon(QStringLiteral(":/shell/") + QLatin1String(name));
}

namespace {

constexpr auto MayClose = 3; // user level

QString text(const char *code, const char *defaultText)
{
    return translatedTexts().GetStringByNameDef(QString::fromLatin1(code), QString::fromUtf8(defaultText));
}

} // namespace

// The later members use m_menu while they are being set up, so it has to stay declared before
// m_close and m_icon.
TStartForm::TStartForm(std::function<void()> closeApplication)
    : m_menu(std::make_shared<toolkit::MenuItem>())
    , m_close(m_menu->add(QStringLiteral("Chiudi Mirval Graphic Module")))
    , m_icon(
          programIcon("kortray_disable"), QStringLiteral("Mirval Graphic Module (Initialization in Progress)"), m_menu)
{
    QApplication::setWindowIcon(programIcon("kortray")); // of the cards
    // Hidden until showSession() knows the user level.
    m_close->visible = false;
    m_close->onClick = [close = std::move(closeApplication)](toolkit::MenuItem &) { close(); };
}

void TStartForm::showReady()
{
    m_icon.setIcon(programIcon("kortray"));
    m_icon.setTip(QStringLiteral("Mirval Graphic Module"));
}

void TStartForm::showSession()
{
    const TInitDatas &session = initDatas();
    const auto about = [](const char *code, const char *defaultText, const QString &value) {
        return text(code, defaultText).replace(QLatin1String("%0"), value);
    };
    const QStringList lines = {about("LAB.0379", "Cod. Connessione: %0", session.SesID),
        about("LAB.0380", "Sistema: %0", session.Sys), about("LAB.0381", "Ambiente: %0", session.Env),
        text("LAB.0048", "Utente") + QStringLiteral(": ") + session.User,
        text("LAB.XXXX", "Language") + QStringLiteral(": ") + GraphicSession::current().language};
    m_menu->clear(); // the host may send its data again
    // These entries only inform, so they cannot be chosen.
    for (const QString &line : lines)
        m_menu->add(line)->enabled = false;
    // m_close still holds the entry after the menu was cleared, so its onClick survives and it
    // returns below the new lines.
    m_menu->append(m_close);
    m_close->caption = text("DLP.0001", "Chiudi Mirval Graphic Module");
    // A level that is not a number converts to 0 and leaves the entry hidden.
    m_close->visible = session.UsrLvl.toInt() == MayClose;
}
