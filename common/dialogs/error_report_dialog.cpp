/*
 * Builds the report dialog from top to bottom: heading, error box, explanation, description, and a
 * row with recipients and buttons. Whether the request carries an error decides the title, the
 * symbol and the texts. The request is read only during construction. Each button ends exec() with
 * its Choice, after which the caller reads description and recipients from the closed dialog.
 */
#include "error_report_dialog.h"

#include "error_report.h"
#include "report_text.h"
#include "symbols.h"
#include "toolkit/core/error.h"

#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScrollArea>
#include <QVBoxLayout>

namespace {

// Plain text keeps a "<" in an error message from being read as markup, and the mouse can select
// the text for copying.
QLabel *textLabel(const QString &text)
{
    auto *label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    label->setTextInteractionFlags(Qt::TextSelectableByMouse);
    label->setWordWrap(true);
    return label;
}

// With a buddy, a shortcut letter in the text would move the focus to that field; without one the
// label is a mere heading.
QLabel *caption(const char *text, QWidget *buddy = nullptr)
{
    auto *label = new QLabel(reportText(text));
    label->setBuddy(buddy);
    return label;
}

QWidget *errorBox(const ErrorReportRequest &request)
{
    auto *symbol = new QLabel;
    symbol->setPixmap(dialogSymbol(request.error ? "error" : "information"));
    // The error may be null, so it is dereferenced only behind this test.
    const QString text = request.error ? toolkit::errorText(*request.error) : reportText("DLP.0061");
    auto *message = new QScrollArea; // errors may be long
    message->setFrameShape(QFrame::NoFrame);
    // Lets the label take the width of the area, so that long errors wrap and scroll downwards.
    message->setWidgetResizable(true);
    message->setWidget(textLabel(text));

    auto *box = new QFrame;
    box->setFrameShape(QFrame::StyledPanel);
    box->setBackgroundRole(QPalette::Base);
    box->setAutoFillBackground(true);
    // QScrollArea makes its widget fill its own background, so without this role the text would
    // stand on a patch of the window's colour inside the box.
    message->widget()->setBackgroundRole(QPalette::Base);
    // The box keeps this height however long the error is: margins of 6 above and below leave at
    // most 58, enough for the symbol of 40.
    box->setFixedHeight(70);
    auto *layout = new QHBoxLayout(box);
    layout->setContentsMargins(12, 6, 8, 6);
    layout->setSpacing(12);
    layout->addWidget(symbol);
    layout->addWidget(message, 1);
    return box;
}

QWidget *explanation(const ErrorReportRequest &request)
{
    // Some codes are only parts of a sentence: DLP.0066 and DLP.0067 make one line, joined by a
    // blank.
    const auto line = [](std::initializer_list<const char *> codes) {
        QStringList words;
        for (const char *code : codes)
            words += reportText(code);
        return words.join(QLatin1Char(' '));
    };
    QStringList lines;
    if (request.error)
        lines += line({"DLP.0062"});
    lines << line({"DLP.0063", "DLP.0064", "DLP.0065"}) << line({"DLP.0066", "DLP.0067"}) << line({"DLP.0068"})
          << line({"DLP.0069"});
    return textLabel(lines.join(QLatin1Char('\n')));
}

} // namespace

// Both fields are made before the body runs, because the captions and bottomRow need them. They
// have no parent until the layout takes them in.
ErrorReportDialog::ErrorReportDialog(const ErrorReportRequest &request)
    : QDialog(nullptr, Qt::Dialog | Qt::WindowTitleHint | Qt::WindowCloseButtonHint | Qt::WindowStaysOnTopHint)
    , m_description(new QPlainTextEdit)
    , m_recipients(new QLineEdit(request.recipients))
{
    setWindowTitle(reportText(request.error ? "DLP.0057" : "DLP.0058"));
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(12, 12, 12, 12);
    layout->setSpacing(6);
    layout->addWidget(caption(request.error ? "DLP.0059" : "DLP.0060"));
    layout->addWidget(errorBox(request));
    layout->addWidget(explanation(request));
    layout->addWidget(caption("DLP.0070", m_description));
    // Only the description stretches, so it gets the height that is left over when the dialog
    // grows.
    layout->addWidget(m_description, 1);
    layout->addLayout(bottomRow(request));
    resize(480, 410);
    // Tab moves on to the next field instead of being typed into the description.
    m_description->setTabChangesFocus(true);
    m_description->setFocus();
    // A long list of recipients shows its beginning.
    m_recipients->setCursorPosition(0);
}

QString ErrorReportDialog::description() const
{
    return m_description->toPlainText();
}

QString ErrorReportDialog::recipients() const
{
    return m_recipients->text();
}

QLayout *ErrorReportDialog::bottomRow(const ErrorReportRequest &request)
{
    auto *recipients = new QVBoxLayout;
    recipients->setSpacing(2);
    recipients->addWidget(caption("DLP.0071", m_recipients));
    recipients->addWidget(m_recipients);

    const bool canSend = !request.smtpServer.isEmpty() || !request.useMailProgram;
    auto *row = new QHBoxLayout;
    row->addLayout(recipients, 1);
    row->addSpacing(10);
    // Aligned at the bottom, the buttons stand level with the input field and not with the caption
    // above it.
    row->addWidget(button("DLP.0072", "DLP.0073", Send, canSend), 0, Qt::AlignBottom);
    row->addWidget(button("DLP.0040", "DLP.0074", Save), 0, Qt::AlignBottom);
    row->addWidget(button("DLP.0075", "DLP.0076", Close), 0, Qt::AlignBottom);
    return row;
}

QWidget *ErrorReportDialog::button(const char *text, const char *hint, Choice choice, bool enabled)
{
    auto *button = new QPushButton(reportText(text));
    button->setToolTip(reportText(hint));
    button->setMinimumSize(80, 26);
    button->setAutoDefault(false); // Enter never sends
    button->setEnabled(enabled);
    // The choice becomes the result of exec(). Close equals Rejected, so Escape and the window's
    // close button count as Close too.
    connect(button, &QPushButton::clicked, this, [this, choice] { done(choice); });
    return button;
}
