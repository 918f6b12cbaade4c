#pragma once

#include <QString>
#include <QStringList>

// An object of the host: what cells, nodes, buttons and icons stand for ("CN", "CLI" and a customer's code), with the
// text that the user sees and the function that it runs.
struct ObjectKey
{
    QString type = {};
    QString parameter = {};
    QString code = {};
    QString text = {};
    QString function = {};

    static ObjectKey fromText(const QString &text); // "type;parameter;code"
    QString toText() const;

    bool isBlank() const; // names no object, whatever its text

    // As events hand it to their targets: "T1=", "P1=", "K1=", "Tx=", and "Fu=" when there is a function.
    QStringList eventLines() const;

    // As it travels when it is dragged: "TIP.1=…|PAR.1=…|COD.1=…|DES.1=…|".
    QString dropText() const;
};
