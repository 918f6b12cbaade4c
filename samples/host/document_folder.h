#pragma once

#include "function_text.h"

// The documents that the sample host serves, read anew each time, so that they can be changed while it runs.
class DocumentFolder
{
public:
    explicit DocumentFolder(const QString &path);

    // A card with the object it is opened for and its place among the open cards filled in; empty when there is none.
    QString card(const QString &name, const BusinessObject &object, const QString &stackCode,
        const QString &callerStackCode) const;

    // The data of a section; empty when there is none. With an object only the rows that hold it.
    QString data(const FunctionText &function) const;

    // What the object is called: the text beside its code in the first table that has a column of its kind.
    QString description(const BusinessObject &object) const;

    // Any other document, "init.xml" for example.
    QString file(const QString &name) const;

private:
    QString m_path;
};
