#pragma once

#include <QMap>
#include <QString>

// An object of the business: type, parameter and code, such as CN;CLI;000001, a customer.
struct BusinessObject
{
    QString type;
    QString parameter;
    QString code;

    bool isEmpty() const { return type.trimmed().isEmpty(); }
    // As columns name the kind of object that they hold.
    QString kind() const { return type + parameter; }
};

// A function as KorTray sends it: F(program;service;method) 1(type;parameter;code) 2(…) P(…) K(000)
struct FunctionText
{
    explicit FunctionText(const QString &text);

    QString program, service, method;
    QMap<int, BusinessObject> objects;

    // Under which name its document is kept.
    QString documentName() const { return service + QLatin1Char('.') + method; }
};
