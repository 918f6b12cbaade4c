/*
 * Answers the calls of the message service with windows. show and ask go the same way: makeBox
 * builds the box, run executes it, and the caller deletes it. They hold it in a QPointer, which
 * turns null when the parent window has destroyed the box meanwhile.
 */
#include "message_boxes.h"

#include "progress_window.h"
#include "symbols.h"
#include "toolkit/desktop/desktop_services.h"

#include <QApplication>
#include <QLayout>
#include <QMessageBox>
#include <QPointer>
#include <QPushButton>
#include <QScopeGuard>

namespace {

// The window that the box belongs to may vanish while the box is open, and takes it along.
QPointer<QMessageBox> makeBox(const char *symbolName, const QString &caption, const QString &text)
{
    // Without an active window the parent is null, and the box stands alone.
    auto *box = new QMessageBox(QApplication::activeWindow());
    box->setWindowTitle(caption);
    box->setIconPixmap(dialogSymbol(symbolName));
    box->setTextFormat(Qt::PlainText);
    box->setTextInteractionFlags(Qt::TextSelectableByMouse);
    box->setText(text);
    box->layout()->setContentsMargins(20, 18, 20, 14);
    box->layout()->setSpacing(8);
    return box;
}

// The busy cursor steps aside while the user is asked.
void run(QMessageBox *box)
{
    const bool wasBusy = toolkit::isBusy();
    toolkit::setBusy(false);
    // Puts the earlier state back even if exec() throws.
    const auto restore = qScopeGuard([wasBusy] { toolkit::setBusy(wasBusy); });
    box->exec();
}

} // namespace

void MessageBoxes::show(const QString &text)
{
    const QPointer<QMessageBox> box = makeBox("information", QApplication::applicationDisplayName(), text);
    box->addButton(QMessageBox::Ok);
    run(box);
    // Does nothing when the parent has already deleted the box.
    delete box;
}

MessageService::Answer MessageBoxes::ask(const Question &question)
{
    const QPointer<QMessageBox> box = makeBox(question.isError ? "error" : "warning", question.caption, question.text);
    QPushButton *yes = box->addButton(question.yesCaption, QMessageBox::YesRole);
    QPushButton *no = box->addButton(QStringLiteral("&No"), QMessageBox::NoRole);
    box->setDefaultButton(question.defaultYes ? yes : no);
    // Escape and the close button of the window count as No.
    box->setEscapeButton(no);
    run(box);
    // The box is tested first, because its buttons vanish with it; a box that was taken along
    // answers No.
    const bool saidYes = box && box->clickedButton() == yes;
    delete box;
    return saidYes ? Yes : No;
}

std::unique_ptr<MessageService::Progress> MessageBoxes::progress(const QString &title)
{
    return std::make_unique<ProgressWindow>(title);
}

void MessageBoxes::openDocument(const QString &path)
{
    toolkit::DesktopServices::current().openFile(path);
}
