#pragma once

#include <CleanupEngine/CleanupScanResult.h>
#include <CleanupEngine/OlderVersions.h>

#include <unordered_map>

namespace norvale {

/// What a clean will remove, by the way in which it is removed.
struct CleanBatches {
    std::vector<DeletionRequest> home;         ///< the user's own items
    std::vector<DeletionRequest> brokenPlists; ///< preference files that are looked at once more
    std::vector<DeletionRequest> sessions;     ///< archived sessions of Claude Code
    std::vector<DeletionRequest> system;       ///< only the privileged helper may remove these

    /// The ID of each file in the Trash, by path: there, another one soon gets the same name.
    std::unordered_map<std::string, std::uint64_t> trashed;

    /// Older versions by path: they may still be in use, or be so again.
    std::unordered_map<std::string, OlderVersions::Found> versions;

    static CleanBatches of(const CleanupScanResult& result, const std::set<std::string>& selectedPaths);
};

} // namespace norvale
