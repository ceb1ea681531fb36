/*
 * Translates paths between the app's view and the second place by adding or removing a prefix, and
 * tells covers by their device number.
 */
#include "Covers.h"

#include "Path.h"

#include <sys/stat.h>

namespace mac {
namespace {

/// 0 when there are none: outside of a sandbox the second place is empty.
std::uint64_t coversDevice() {
    // Found out at the first call and kept from then on.
    static const std::uint64_t device = [] {
        struct stat disks, covers;
        bool areThere = ::stat((std::string(secondPlace) + "/Users").c_str(), &disks) == 0 &&
                        ::stat(std::string(coversFolder).c_str(), &covers) == 0;
        return areThere ? covers.st_dev : 0;
    }();
    return device;
}

bool isAtSecondPlace(std::string_view path) {
    // The slash matters: a folder "disks2" beside the second place only begins with the same
    // letters.
    return path.starts_with(secondPlace) && (path.size() == secondPlace.size() || path[secondPlace.size()] == '/');
}

} // namespace

bool hasCovers() { return coversDevice() != 0; }

bool isCover(std::uint64_t device) { return hasCovers() && device == coversDevice(); }

// Relative paths and those already at the second place stay as they are, so that a second call
// adds no second prefix.
std::string uncovered(const std::string& path) {
    return hasCovers() && path.starts_with('/') && !isAtSecondPlace(path) ? std::string(secondPlace) + path : path;
}

std::string covered(std::string path) {
    if (!isAtSecondPlace(path)) return path;
    path.erase(0, secondPlace.size());
    return path.empty() ? "/" : path;
}

std::string realCoveredPath(const std::string& path) { return covered(realPath(uncovered(path)).value_or(path)); }

} // namespace mac
