#include "MissingFile.h"

#include <Files/Attributes.h>
#include <SafeDelete/PathRules.h>

#include <cerrno>
#include <sys/stat.h>

namespace norvale {

namespace {

bool isOnUnmountedVolume(const std::string& path) {
    const PathList parts = pathComponents(path);
    return parts.size() >= 2 && parts[0] == "Volumes" && !mac::fileExists("/Volumes/" + parts[1]);
}

} // namespace

std::optional<bool> isMissing(const std::string& path) {
    struct stat status{};
    if (::stat(path.c_str(), &status) == 0) return false;
    if ((errno != ENOENT && errno != ENOTDIR) || isOnUnmountedVolume(path)) return std::nullopt;
    return true;
}

} // namespace norvale
