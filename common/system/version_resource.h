#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>
#include <vector>

// The version that programs and libraries for Windows carry inside. Read from the file itself, so on any system.
class VersionResource
{
public:
    // As the file has them: versions in pairs of 16 bits, kind and flags by the numbers of Windows.
    struct FixedInfo
    {
        quint64 fileVersion = 0;
        quint64 productVersion = 0;
        quint32 flagsMask = 0;
        quint32 flags = 0;
        quint32 fileType = 0;
        quint32 fileSubtype = 0;
    };

    explicit VersionResource(const QString &fileName);

    bool exists() const { return m_exists; } // false also for a missing file, and one that is no program
    const FixedInfo &fixedInfo() const { return m_fixedInfo; }
    QString fileVersion() const; // "5.1.0.12"; empty when there is none

    // Language and code page in hexadecimal digits ("040904b0"), and the texts of such a translation by name
    // ("ProductName").
    const QStringList &translations() const { return m_translations; }
    QString text(const QString &translation, const QString &name) const;

private:
    struct Text
    {
        QString translation;
        QString name;
        QString value;
    };

    bool m_exists = false;
    FixedInfo m_fixedInfo;
    QStringList m_translations;
    std::vector<Text> m_texts;
};

// The same in words; all empty for a file without a version.
struct TFileVersionInfo
{
    QString FileType; // how the user's desktop calls such files
    QString FileFunction; // "Application", "DLL", "Printer Driver" …

    // Texts of the first translation.
    QString CompanyName, FileDescription, FileVersion, InternalName, LegalCopyRight, LegalTradeMarks, OriginalFileName,
        ProductName, ProductVersion, Comments, SpecialBuildStr, PrivateBuildStr;

    bool DebugBuild = false;
    bool PreRelease = false;
    bool SpecialBuild = false;
    bool PrivateBuild = false;
    bool Patched = false;
    bool InfoInferred = false;
};

TFileVersionInfo UI_GetFileVersionInfo(const QString &fileName);
