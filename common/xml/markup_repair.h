#pragma once

#include <QString>

// What goes wrong most often in documents that servers and people write by hand, and how it is mended. None of it
// touches the texts between tags, except for the characters that XML refuses.

enum class SpecialNames { Keep, Mark };

// Puts a blank between attributes that are glued to each other. With Mark, characters that cannot stand in names
// (# $ @ \ and the national ones) become name markers.
QString repairTags(const QString &text, SpecialNames names);

// Puts "?" in place of what a parser refused at the offset that it reported; a character that XML forbids, and an "&"
// that begins no reference, is replaced wherever it stands. False when the offset lies outside the text.
bool replaceRefused(QString &text, qsizetype offset);
