#pragma once

#include "platform/system_folders.h"

// Tells which folders no request may change. A guard against mistakes, not a wall: who may ask the service at all can
// have it run any program.
class ProtectedFolders
{
public:
    explicit ProtectedFolders(platform::SystemFolders folders = platform::SystemFolders::ofSystem());

    enum class Network { Refused, Allowed };

    // True for the folders of the system, for those that hold one, and for what cannot be resolved. Links and odd
    // spellings count as the folder that they lead to, also while its last parts do not exist yet.
    bool IsProtectedFolder(const QString &path, Network network = Network::Refused) const;

private:
    bool isListed(const QString &path) const;

    platform::SystemFolders m_folders;
};
