#include "icon_folder.h"

#include "common/files/files_and_folders.h"

namespace {

// The object icons in "OG", for an object whose own icon is missing. An object type itself ("OG" and a code of type and
// parameter) is looked up by its parts.
QStringList objectIcons(const ObjectKey &object)
{
    const QString og = QStringLiteral("OG");
    QString parameter = object.parameter;
    QStringList names;
    if (object.type == og && parameter.isEmpty() && !object.code.isEmpty()) {
        const bool hasParts = object.code.size() > 2;
        parameter = hasParts ? object.code.left(2) : og;
        names += QStringList{og, parameter, hasParts ? object.code.mid(2) : object.code}.join(QLatin1Char('\\'));
    }
    names += QStringList{og, object.type, parameter}.join(QLatin1Char('\\'));
    names += QStringList{og, og, object.type}.join(QLatin1Char('\\'));
    names += QStringList{og, og, og}.join(QLatin1Char('\\'));
    return names;
}

QStringList candidates(const ObjectKey &object, const QString &defaultName)
{
    const QString type = object.type + QLatin1Char('\\');
    const QString parameter = type + object.parameter + QLatin1Char('\\');
    QStringList names;
    if (object.parameter.isEmpty())
        names << type + object.code << objectIcons(object);
    else
        names << parameter + object.code << objectIcons(object) << parameter + defaultName << type + object.code;
    return names << type + defaultName;
}

} // namespace

QString findIconFile(const QString &folder, const ObjectKey &object, const QString &defaultName)
{
    if (object.type.isEmpty())
        return {};
    for (const QString &name : candidates(object, defaultName)) {
        QString file = folder + name + QStringLiteral(".PNG");
        if (IconExists(file))
            return file;
    }
    return {};
}

bool GenericImageExists(const QString &fileName)
{
    const qsizetype separator = qMax(fileName.lastIndexOf(QLatin1Char('\\')), fileName.lastIndexOf(QLatin1Char('/')));
    const QString name = fileName.mid(separator + 1);
    return !name.isEmpty() && !name.startsWith(QLatin1Char('.')) && UI_FileExists(fileName);
}

bool IconExists(QString &fileName)
{
    if (GenericImageExists(fileName))
        return true;
    const qsizetype png = fileName.indexOf(QLatin1String(".PNG"), 0, Qt::CaseInsensitive);
    if (png < 0)
        return false;
    fileName.replace(png, 4, QStringLiteral(".GIF"));
    return GenericImageExists(fileName);
}
