/*
 * Finds the user's home folder and, built on it, the Library folder for the program's own files. A
 * replacement set for tests therefore moves both.
 */
#include "Users.h"

#include "Bundle.h"

#include <Files/Path.h>

#include <array>
#include <cstdlib>
#include <mutex>
#include <pwd.h>
#include <unistd.h>

namespace mac {

namespace {

constexpr const char* containerVariable = "APP_SANDBOX_CONTAINER_ID";

std::mutex mutex;
// Guarded by the mutex; empty while the real home folder holds.
std::string replacement;

std::string homeInPasswordDatabase() {
    passwd entry{};
    passwd* found = nullptr;
    std::array<char, 16384> buffer;
    getpwuid_r(getuid(), &entry, buffer.data(), buffer.size(), &found);
    // A failed look-up and an unknown user both leave the pointer null.
    if (found && found->pw_dir && *found->pw_dir)
        return realPath(found->pw_dir).value_or(standardized(found->pw_dir)); // scans give paths without links
    return "/var/empty"; // macOS's home folder for those who have none
}

} // namespace

std::string homeFolder() {
    // Looked up once, at the first call; the replacement is checked each time.
    static const std::string real = homeInPasswordDatabase();
    std::lock_guard lock(mutex);
    return replacement.empty() ? real : replacement;
}

void setHomeFolder(std::string path) {
    std::lock_guard lock(mutex);
    replacement = std::move(path);
}

bool isSandboxed() { return std::getenv(containerVariable) != nullptr; }

std::string libraryFolder() {
    auto library = joined(homeFolder(), "Library");
    const char* container = std::getenv(containerVariable);
    if (!container) return library;
    // A variable that is set but empty leaves the name to the bundle. With "com.example.app" the
    // result ends in "Library/Containers/com.example.app/Data/Library"; without any name it is the
    // plain Library folder.
    std::string name = *container ? container : Bundle::main().identifier().value_or("");
    return name.empty() ? library : library + "/Containers/" + name + "/Data/Library";
}

} // namespace mac
