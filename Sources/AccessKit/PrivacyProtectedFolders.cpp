/*
 * Lists the paths that a scan leaves out and later turns the skipped paths back into a sentence
 * for the user. Both directions go through the same table and build each path on the canonical
 * home, so a plain string comparison is enough to match them.
 */
#include "PrivacyProtectedFolders.h"

#include "CanonicalPath.h"

#include <Text/Lists.h>
#include <Text/Localized.h>

#include <algorithm>
#include <array>

namespace norvale {

namespace {

struct ProtectedFolder {
    std::string_view path;
    std::string_view name;
};

constexpr std::array<ProtectedFolder, 5> protectedFolders{{
    {"Desktop", "Desktop"},
    {"Documents", "Documents"},
    {"Downloads", "Downloads"},
    {"Music/Music", "Apple Music library"},
    {"Movies/TV", "Apple TV library"},
}};

std::string pathIn(const std::string& home, const ProtectedFolder& folder) {
    return home + "/" + std::string(folder.path);
}

} // namespace

std::set<std::string> PrivacyProtectedFolders::pathsToSkip(const std::string& home, FullDiskAccessState state) {
    // Unknown counts like denied here: without proof of access the folders are left out.
    if (state == FullDiskAccessState::granted) return {};
    std::set<std::string> paths;
    for (const auto& folder : protectedFolders)
        paths.insert(pathIn(canonicalPath(home), folder));
    return paths;
}

std::optional<std::string> PrivacyProtectedFolders::notScannedMessage(const std::vector<std::string>& skippedPaths,
                                                                      const std::string& home) {
    std::vector<std::string> names;
    // Goes by the table, not by the skipped paths: names come in table order, a path given twice
    // is named once, and a path outside the table is ignored.
    for (const auto& folder : protectedFolders)
        if (std::ranges::find(skippedPaths, pathIn(canonicalPath(home), folder)) != skippedPaths.end())
            names.push_back(mac::localized(folder.name));
    if (names.empty()) return {};
    if (names.size() == 1) return mac::localized("%@ was not scanned because macOS protects it.", names.front());
    return mac::localized("%@ were not scanned because macOS protects them.", mac::listed(names));
}

} // namespace norvale
