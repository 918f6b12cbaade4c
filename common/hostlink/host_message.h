#pragma once

#include <QString>
#include <QStringList>

// Messages between the programs and the host client are fields separated by "|": an empty one before the first bar,
// then the kind. The long form, shared by actions, calls and section requests, has fifteen:
//
//   2 kind   3 function   4, 5 object 1 (type and parameter together; code)   6 … 13 objects 2 to 5
//   14 stack code of the card   15 payload
//
// Only the last field may hold bars of its own.
class HostMessage
{
public:
    static constexpr int ObjectFields = 10;
    enum Filler { Blanks, EmptyFields }; // what stands for objects that are not given
    enum End { Open, ClosingBar };

    QString kind;
    QString function;
    QStringList objects = {}; // at most ObjectFields
    QString stackCode = QStringLiteral("0-0");
    QString payload = {};
    Filler filler = Blanks;
    End end = Open;

    QString toText() const;
};

// Field n of a received message, counted from 1 at the empty one before the first bar.
QString hostField(const QString &message, int n);
// Everything from field n on, bars included.
QString hostFieldsFrom(const QString &message, int n);
// Kinds are recognised by their beginning, in any case.
bool isHostKind(const QString &message, const char *beginning);

// Names the window that waits for an answer: "SCO[H=1001;M=2157]-{GUID}". The host echoes it literally.
struct RequestId
{
    int handle = 0;
    int messageNumber = 0;
    QString unique = {};

    QString toText() const;
    // Handle 0 when the text names no window: nobody can be waiting for it.
    static RequestId fromText(const QString &text);
};
