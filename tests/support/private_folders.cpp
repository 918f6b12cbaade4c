/*
 * Builds a throwaway folder tree under the system's temporary folder and points the process's
 * environment at it; the destructor deletes the tree again.
 */
#include "private_folders.h"

#include <cstdlib>
#include <filesystem>
#include <string>
#include <unistd.h>

namespace {
std::string root;
}

PrivateFolders::PrivateFolders()
{
    // Has to be read before TMPDIR is changed below; mkdtemp then replaces the six X in place.
    std::string pattern = (std::filesystem::temp_directory_path() / "korvo-test-XXXXXX").string();
    root = mkdtemp(pattern.data());
    for (const char *name : {"tmp", "home", "config", "data", "cache", "runtime"})
        std::filesystem::create_directory(std::filesystem::path(root) / name);
    std::filesystem::permissions(root + "/runtime", std::filesystem::perms::owner_all);
    setenv("TMPDIR", (root + "/tmp").c_str(), 1);
    setenv("KORVO_FOLDERS", (root + "/korvo").c_str(), 1);
    setenv("HOME", (root + "/home").c_str(), 1);
    setenv("XDG_CONFIG_HOME", (root + "/config").c_str(), 1);
    setenv("XDG_DATA_HOME", (root + "/data").c_str(), 1);
    setenv("XDG_CACHE_HOME", (root + "/cache").c_str(), 1);
    setenv("XDG_RUNTIME_DIR", (root + "/runtime").c_str(), 1);
}

PrivateFolders::~PrivateFolders()
{
    std::error_code ignored;
    // The error code keeps a failed removal from throwing out of the destructor.
    std::filesystem::remove_all(root, ignored);
}
