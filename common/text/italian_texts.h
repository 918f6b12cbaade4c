#pragma once

#include <QTranslator>

// The toolkit's own texts in the language of our users. The host's texts have codes and come from translatedTexts().
// Install it where windows are shown.
class ItalianTexts : public QTranslator
{
public:
    QString translate(const char *context, const char *sourceText, const char *disambiguation, int n) const override;
    bool isEmpty() const override { return false; }
};
