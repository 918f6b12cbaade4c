#pragma once

#include <QString>

struct tRowInfo;
struct tSetupColumnInfo;

// A column's code of one letter says whether its values are seen and typed: "O" shown only, "H" and "G" hidden, "N" not
// allowed for this user, "C", "D" and "E" chosen from a list …

bool UI_IsVisibleIO(const QString &io);
bool UI_IsInputIO(const QString &io);

// The same for one cell, which its row can lock. Without a row, or with a column below 0, the code alone decides.
bool UI_IsCellEditable(const tRowInfo *row, int column, const QString &io);

// Whether the value comes from a list. "D" becomes "C" on the way; "E" needs a field that fetches its list.
bool UI_IsComboIO(QString &io, const QString &type, const tSetupColumnInfo *field);

// Whether the list of an "E" field opens while the user types this key. Off until the program switches it on.
bool UI_IsEditStartKey(const QString &io, int key);
void setEditOnKey(bool on);
