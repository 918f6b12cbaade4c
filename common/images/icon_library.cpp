/*
 * Looks up icons in the library folder by names built from type, parameter and code, and remembers
 * what it has read. A set m_folder is the mark of a loaded library, so load() must come before
 * find().
 */
#include "icon_library.h"

#include "image_names.h"
#include "platform/standard_folders.h"

#include <QDir>

void IconLibrary::load()
{
    const QString folder = platform::StandardFolders::program() + QStringLiteral("/mirvalicons/");
    if (QDir(folder).exists())
        m_folder = folder;
}

void IconLibrary::unload()
{
    m_folder.clear();
    // A later load() then reads the files anew.
    m_read.clear();
}

QImage IconLibrary::find(const QString &type, const QString &parameter, const QString &code)
{
    const QString t = UI_ConvertforDLL(type);
    const QString tp = t + QLatin1Char('_') + UI_ConvertforDLL(parameter);
    const QString tpc = tp + QLatin1Char('_') + UI_ConvertforDLL(code);
    // For vo;cod_agg;x-1 the names are VO_COD_AGG_XUIM1, VO_COD_AGG, VO and DEFAULT; the first
    // with a picture that can be decoded wins.
    for (const QString &name : {tpc, tp, t, QStringLiteral("DEFAULT")}) {
        const QImage picture = resource(name).picture();
        if (!picture.isNull())
            return picture;
    }
    return {};
}

const StoredImage &IconLibrary::resource(const QString &name)
{
    const auto known = m_read.constFind(name);
    if (known != m_read.constEnd())
        return *known;
    const QString file = m_folder + UI_NormalizeStringForFileSystemInt(name, true, true);
    const StoredImage png = StoredImage::fromFile(file + QStringLiteral(".PNG"));
    // A name without a file is stored too, as an empty image, so that the disk is searched for it
    // only once.
    return *m_read.insert(name, png.bytes().isEmpty() ? StoredImage::fromFile(file + QStringLiteral(".GIF")) : png);
}
