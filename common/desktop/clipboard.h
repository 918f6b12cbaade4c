#pragma once

#include <QString>
#include <QStringList>

bool UI_ClipboardHasText();

// Puts a text, the same as HTML and a list of files on the clipboard; all but the text may be empty.
void UI_CopyHtmlToClipboard(const QString &text, const QString &html = {}, const QStringList &files = {});

// The frame that Windows wants around HTML on its clipboard. HTML that bears it already may be copied as well.
QString UI_BuildHtmlClipboardText(const QString &html);
