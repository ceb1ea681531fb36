/*
 * Remembers the paths of chosen files until the program ends, and leads writing to them past the
 * covers.
 */
#include "ChosenFiles.h"

#include "Covers.h"

#include <mutex>
#include <set>

namespace mac {
namespace {

struct Chosen {
    std::mutex mutex;
    std::set<std::string> paths;

    /// Never destroyed: files are also written when the program ends.
    static Chosen& files() {
        static auto& files = *new Chosen;
        return files;
    }
};

} // namespace

void noteChosenFile(const std::string& path) {
    auto& chosen = Chosen::files();
    std::lock_guard lock(chosen.mutex);
    chosen.paths.insert(path);
}

std::string placeToWrite(const std::string& path) {
    if (!hasCovers()) return path;
    auto& chosen = Chosen::files();
    std::lock_guard lock(chosen.mutex);
    // Paths are compared as text, so only the spelling that was noted counts. Any other path is
    // returned unchanged.
    return chosen.paths.contains(path) ? uncovered(path) : path;
}

} // namespace mac
