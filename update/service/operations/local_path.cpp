#include "local_path.h"

#include "platform/native_path.h"

#include <QDir>
#include <filesystem>

QString localPath(const QString &text)
{
    const QString native = platform::NativePath::toNative(text);
    const QString path = QDir::cleanPath(QDir::current().absoluteFilePath(native));
    const QLatin1String network("//");
    return native.startsWith(network) && !path.startsWith(network) ? QLatin1Char('/') + path : path;
}

QString resolvedPath(const QString &path)
{
    std::error_code error;
    const std::filesystem::path resolved =
        std::filesystem::weakly_canonical(QFileInfo(path).filesystemFilePath(), error);
    return error ? QString() : QFileInfo(resolved).filePath();
}
