#include "common/log/log_writer.h"
#include "common/system/session_folder.h"
#include "common/system/user_folders.h"
#include "common/text/path_parts.h"
#include "common/text/text_files.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"

#include <QDir>
#include <QFile>

namespace {

constexpr int LongestName = 200; // characters
constexpr int LongestFileName = 240; // bytes, of the 255 that file systems take

QString folderOf(tCacheType cache)
{
    return cache == tcYes ? sessionFolder() + QStringLiteral("/DataCache/") : userFolders().dataCache;
}

// Named by the data's own context, or by the function that brings them.
QString fileNameFor(const tSchedaTabSheet &page, const QString &function)
{
    QString name =
        UI_CleanPathPart(page.fDataContext.isEmpty() ? function : page.fDataContext, false).left(LongestName);
    while (name.toUtf8().size() > LongestFileName)
        name.chop(1);
    return name + QStringLiteral(".xml");
}

} // namespace

std::optional<QString> tSchedaTabSheet::ReadFromDataCache(const QString &function) const
{
    if (m_cache == tcNo)
        return {};
    const QString path = folderOf(m_cache) + fileNameFor(*this, function);
    const QString text = QFile::exists(path) ? UI_LoadTextFromFile(path) : QString();
    return text.isEmpty() ? std::nullopt : std::optional(text); // an unreadable file is no answer
}

void tSchedaTabSheet::WriteToDataCache(const QString &function, const QString &xml) const
{
    if (m_cache == tcNo || xml.isEmpty())
        return;
    const QString folder = folderOf(m_cache);
    const QString path = folder + fileNameFor(*this, function);
    // Within a session the first data stay; kept beyond it, the last ones do.
    if (m_cache == tcYes && QFile::exists(path))
        return;
    QDir().mkpath(folder);
    if (!UI_SaveTextToFile(path, xml))
        LogError(QStringLiteral("tSchedaTabSheet.WriteToDataCache"), QStringLiteral("CacheDir+CacheName"),
            m_card ? m_card->gCodFinestra : QString());
}
