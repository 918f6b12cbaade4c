/*
 * Finds the icon file of an object by trying a list of names, from the most specific to the most
 * general, and taking the first that exists. The names carry no ending; existing() adds it and
 * looks them up in folder listings that filesIn() keeps in m_folders. The listings stay as they
 * were first read until forget() drops them.
 */
#include "icon_folder.h"

#include "common/files/files_and_folders.h"
#include "platform/native_path.h"

#include <QDir>

namespace {

// The object icons in "OG", for an object whose own icon is missing. An object type itself ("OG" and a code of type and
// parameter) is looked up by its parts.
QStringList objectIcons(const ObjectKey &object)
{
    const QString og = QStringLiteral("OG");
    QString parameter = object.parameter;
    QStringList names;
    if (object.type == og && parameter.isEmpty() && !object.code.isEmpty()) {
        // The first two characters are the type, the rest the parameter: "J1COL" gives OG\J1\COL
        // and then OG\OG\J1. A code of up to two characters, such as "VO", gives OG\OG\VO.
        const bool hasParts = object.code.size() > 2;
        parameter = hasParts ? object.code.left(2) : og;
        names += QStringList{og, parameter, hasParts ? object.code.mid(2) : object.code}.join(QLatin1Char('\\'));
    }
    names += QStringList{og, object.type, parameter}.join(QLatin1Char('\\'));
    names += QStringList{og, og, object.type}.join(QLatin1Char('\\'));
    names += QStringList{og, og, og}.join(QLatin1Char('\\'));
    return names;
}

// The order decides which icon wins. For VO;COD_AGG;7 and "Default" it is VO\COD_AGG\7,
// OG\VO\COD_AGG, OG\OG\VO, OG\OG\OG, VO\COD_AGG\Default, VO\7, VO\Default.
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

QString IconFolder::find(const QString &root, const ObjectKey &object, const QString &defaultName)
{
    if (object.type.isEmpty())
        return {};
    for (const QString &name : candidates(object, defaultName)) {
        const QString file = existing(root + name);
        if (!file.isEmpty())
            return file;
    }
    return {};
}

QString IconFolder::existing(const QString &path)
{
    const qsizetype separator = path.lastIndexOf(QLatin1Char('\\'));
    const QString name = path.mid(separator + 1).toUpper();
    // An empty code or parameter leaves a path that ends in a separator, which names no file.
    if (name.isEmpty())
        return {};
    const Files &files = filesIn(path.left(separator));
    // A PNG wins over a GIF of the same name. Both sides are in capitals, so the case on disk does
    // not matter.
    const QString png = files.value(name + QStringLiteral(".PNG"));
    return png.isEmpty() ? files.value(name + QStringLiteral(".GIF")) : png;
}

const IconFolder::Files &IconFolder::filesIn(const QString &folder)
{
    const auto known = m_folders.constFind(folder);
    if (known != m_folders.constEnd())
        return *known;
    Files files;
    if (UI_DirectoryExists(folder)) {
        const QDir directory(platform::NativePath::toNative(folder));
        for (const QString &name : directory.entryList(QDir::Files))
            files.insert(name.toUpper(), directory.filePath(name));
    }
    // A folder that does not exist is kept as an empty listing, so it is not asked for again
    // either. The reference points into m_folders and must be used before the next insertion.
    return *m_folders.insert(folder, files);
}
