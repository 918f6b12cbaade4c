#pragma once

#include <QDialog>

class QLineEdit;
class QPlainTextEdit;
struct ErrorReportRequest;

// Shows the error and takes the user's description. exec() answers what is to become of the report.
class ErrorReportDialog : public QDialog
{
public:
    enum Choice { Close = Rejected, Send, Save };

    explicit ErrorReportDialog(const ErrorReportRequest &request);

    QString description() const;
    QString recipients() const;

private:
    QLayout *bottomRow(const ErrorReportRequest &request);
    QWidget *button(const char *text, const char *hint, Choice choice, bool enabled = true);

    QPlainTextEdit *m_description;
    QLineEdit *m_recipients;
};
