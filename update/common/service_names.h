#pragma once

#include <QLatin1String>

// Names and keys of the upgrade service's protocol. Programs of other releases speak it too: the texts are fixed.
namespace ServiceNames {

constexpr QLatin1String service("KorvoMainService");
constexpr QLatin1String channel("KorvoUpdateMainService");
constexpr QLatin1String clientGroup("korvo"); // on Linux its members may ask the installed service

// Every request names what it wants.
constexpr QLatin1String request("KORVOREQUEST");
constexpr QLatin1String runUpdater("KORVOUPDATEEXKOA");
constexpr QLatin1String runUnzipHelper("KORVOUPDATEEXKUNZ");
constexpr QLatin1String runOther("KORVOUPDATEEXOTH");
constexpr QLatin1String copyFile("KORVOUPDATECPFL");
constexpr QLatin1String copyFolder("KORVOUPDATECPDIR");
constexpr QLatin1String downloadAny("KORVOUPDATEDOWNGEN");
constexpr QLatin1String downloadUpdate("KORVOUPDATEDOWN");
constexpr QLatin1String downloadState("KORVOUPDATEENDDOWN");
constexpr QLatin1String backup("KORVOUPDATEBACK");

// Every answer that has something to say.
constexpr QLatin1String response("KORVORESPONSE");
constexpr QLatin1String responseText("KORVORESPMSG");
constexpr QLatin1String ok("KORVORESP-OK");
constexpr QLatin1String failed("KORVORESP-KO");

// Running programs.
constexpr QLatin1String program("KORVOUPDATEPGMDAEXE");
constexpr QLatin1String parameters("KORVOUPDATEPARMEXEC");
constexpr QLatin1String programFolder("KORVOUPDATEDIRRESID");
constexpr QLatin1String wait("KORVOUPDATEPARMATTE");
constexpr QLatin1String answer("KORVOUPDATEPARMSYNC");
constexpr QLatin1String command("COMMAND");
constexpr QLatin1String commandProgram("FILENAME");
constexpr QLatin1String commandParameters("PARAMS");

// Files and folders.
constexpr QLatin1String sourceFile("KORVOUPDATEPARMINPU");
constexpr QLatin1String targetFile("KORVOUPDATEPARMOUTP");
constexpr QLatin1String sourceFolder("KORVOUPDATEPARMDIRINP");
constexpr QLatin1String targetFolder("KORVOUPDATEPARMDIROUT");
constexpr QLatin1String deleteSource("KORVOUPDATEPARMELOR");
constexpr QLatin1String replaceTarget("KORVOUPDATEPARMRDES");
constexpr QLatin1String scheduleLocked("KORVOUPDATEPARMCOBB");
constexpr QLatin1String ignoreReadOnly("KORVOUPDATEPARMIGRO");

// Backups.
constexpr QLatin1String backupSource("KORVOUPDATEBACSOURC");
constexpr QLatin1String backupFolder("KORVOUPDATEBACDEST");
constexpr QLatin1String archiveName("KORVOUPDATENAMEZIP");
constexpr QLatin1String keptName("KORVOUPDATENAMESAV");
constexpr QLatin1String emptySource("KORVOUPDATEBACDEL");

// Downloads: package, version file ("update.info") and checksum file, each with its remote name and its local path.
constexpr QLatin1String address("KORVOUPDATEPARURL");
constexpr QLatin1String remoteName("KORVOUPDATEPARSOURC");
constexpr QLatin1String localFile("KORVOUPDATEPARDEST");
constexpr QLatin1String remoteVersion("KORVOUPDATEPARSOUVE");
constexpr QLatin1String localVersion("KORVOUPDATEPARDESVE");
constexpr QLatin1String remoteChecksum("KORVOUPDATEPARSOMD5");
constexpr QLatin1String localChecksum("KORVOUPDATEPARDEMD5");
constexpr QLatin1String bufferSize("KORVOUPDATEPARBUFF");
constexpr QLatin1String pause("KORVOUPDATEPARSLEEP");
constexpr QLatin1String connectionKind("KORVOUPDATEPARTIPO");

} // namespace ServiceNames
