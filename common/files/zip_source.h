#pragma once

#include <QByteArray>
#include <QString>
#include <filesystem>
#include <memory>

struct libdeflate_compressor;
struct zip;
struct zip_source;

// That of common tools: the highest takes several times as long and saves next to nothing.
constexpr int zipCompressionLevel = 6;

// What the files of one archive share while they are packed, one after the other.
struct Packer
{
    Packer();

    std::unique_ptr<libdeflate_compressor, void (*)(libdeflate_compressor *)> compressor;
    QByteArray contents;
    QByteArray packed;
    QString failedAt; // the file that could not be read
};

// Gives libzip a file when its turn comes. Small files, of which an installation has tens of thousands, are packed
// here: libzip would spend more time on making a new compressor for each than on compressing.
zip_source *zipSourceOf(zip *archive, const std::filesystem::path &file, Packer &packer);
