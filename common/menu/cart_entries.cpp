/*
 * Fills a popup menu with entries that run the function of its subject and with a submenu that
 * puts the subject into the cart. Entries to run carry their function in an object key; the cart
 * entries have a click handler instead. That handler finds the menu again through the root of the
 * clicked item and sends an action to the host. The subject must therefore be set before the
 * entries are added, and is read again at the click.
 */
#include "cart_entries.h"

#include "common/card/init_datas.h"
#include "common/hostlink/host_message.h"
#include "common/menu/server_programs.h"
#include "common/menu/tray_popup_menu.h"
#include "common/text/translated_texts.h"
#include "toolkit/messages/window_messages.h"

using toolkit::MenuItem;

namespace {

constexpr int CartChanged = 2148;

QString translated(const char *code, const QString &defaultText)
{
    return translatedTexts().GetStringByNameDef(QString::fromLatin1(code), defaultText);
}

// Without a function the entry serves as the parent of a submenu or gets a click handler
// afterwards.
std::shared_ptr<TTrayMenuItem> addEntry(MenuItem &parent, const QString &caption, const QString &function = {})
{
    const auto item = parent.add<TTrayMenuItem>(caption, ObjectKey{.function = function});
    item->fFontStyle = QStringLiteral("B");
    return item;
}

bool isAdvancedUser()
{
    const TAuthElement *level = initDatas().Auth.GetItemByName(QStringLiteral("USRLVL"));
    // A missing level counts as advanced. A value that is not a number reads as 0 and does not.
    return !level || level->Flags.toInt() > 0;
}

// What the cart keeps of an object without a function of its own: how to open it.
QString functionOf(const ObjectKey &object)
{
    if (!object.function.isEmpty())
        return object.function;
    const QString program = serverProgramCall(object);
    // The function of the object comes first, then the call of a server program, and this general
    // form only when both are empty.
    return program.isEmpty() ? QString(u"F(EXD;*SCO;) 1(" + object.toText() + u')') : program;
}

void putIntoCart(TTrayPopUpMenu &menu, const QString &verb)
{
    const ObjectKey object = menu.subject;
    const int window = menu.vHandle;
    HostMessage message;
    message.kind = QStringLiteral("ACTION");
    // For ADDOBJ and an object with function X this gives "F(INT;JA_CART;ADDOBJ) 1(object)
    // P(Fun(X) Dec(text))", with the object and its text filled in.
    message.function = u"F(INT;JA_CART;" + verb + u") 1(" + object.toText() + u") P(Fun(" + functionOf(object)
        + u") Dec(" + object.text + u"))";
    message.stackCode = menu.vCodFin;
    menu.card.SendSocket(message.toText());
    // Posted, not sent: the window handles it from its queue, after the action has gone out.
    toolkit::WindowMessages::post(window, CartChanged);
}

void addCart(TTrayPopUpMenu &menu)
{
    const ObjectKey &object = menu.subject;
    // Names the group in the captions: type CN without a parameter shows as "CN-**".
    const QString kind = (object.type.isEmpty() ? QStringLiteral("**") : object.type) + u'-'
        + (object.parameter.isEmpty() ? QStringLiteral("**") : object.parameter);
    const auto cart = addEntry(menu, translated("DLP.0170", QStringLiteral("Carrello")));
    // The submenu is built in full even when it is hidden.
    cart->visible = menu.showsCart;
    const auto addVerb = [&cart](const QString &caption, const QString &verb) {
        // The handler outlives this function, so it copies the verb and holds no reference to the
        // menu or the cart entry. Under a root of another class the click does nothing.
        addEntry(*cart, caption)->onClick = [verb](MenuItem &item) {
            if (const auto owner = dynamic_cast<TTrayPopUpMenu *>(&item.root()))
                putIntoCart(*owner, verb);
        };
    };
    // An object with a function can be kept in two ways, as that function or as the object, each
    // alone or in its group.
    if (!object.function.isEmpty() || object.type == u"TA") {
        const QString addFunction = translated("DLP.0171", QStringLiteral("Aggiungi funzione"));
        addVerb(addFunction, QStringLiteral("ADDFUN"));
        addVerb(addFunction + u' ' + translated("DLP.0172", QStringLiteral("al gruppo")) + u' ' + kind,
            QStringLiteral("ADDFUNG"));
    }
    addVerb(translated("DLP.0173", QStringLiteral("Aggiungi oggetto")), QStringLiteral("ADDOBJ"));
    addVerb(
        translated("DLP.0174", QStringLiteral("Aggiungi oggetto al gruppo")) + u' ' + kind, QStringLiteral("ADDOBJG"));
}

} // namespace

void addCartEntries(TTrayPopUpMenu &menu)
{
    const ObjectKey &object = menu.subject;
    const QString &function = object.function;
    // A function of blanks only counts as none and gets no entry to run it.
    const bool hasFunction = !function.trimmed().isEmpty();
    if (hasFunction)
        addEntry(menu, translated("DLP.0183", QStringLiteral("Esegui")), function);
    if (!object.type.isEmpty() && (hasFunction || (object.type == u"TA" && object.parameter == u"MEA"))) {
        const auto how = addEntry(menu, translated("DLP.0186", QStringLiteral("Esegui in")));
        // The wish is appended to the function: "F(X)" becomes "F(X) G(NFI)".
        addEntry(*how, translated("DLP.0305", QStringLiteral("Nuova finestra")), function + u" G(NFI)");
        // As if Ctrl were held.
        addEntry(*how, translated("DLP.0306", QStringLiteral("Con Ctrl")), function + u" K(010)")->visible =
            isAdvancedUser();
    }
    // Here the object is itself a function: its code is what runs, while the entry further up runs
    // the function attached to the object.
    if (object.type == u"J1" && object.parameter == u"FUN" && !object.code.isEmpty() && hasFunction) {
        addEntry(menu, translated("DLP.0307", QStringLiteral("Esegui la funzione")), object.code);
        menu.addSeparator();
    }
    addCart(menu);
    menu.addSeparator();
}
