#pragma once

#include <CleanupEngine/CleanupScanResult.h>

namespace norvale {

/// What a clean will remove, by the way in which it is removed.
struct CleanBatches {
    std::vector<DeletionRequest> home;         ///< the user's own items
    std::vector<DeletionRequest> brokenPlists; ///< preference files that are looked at once more
    std::vector<DeletionRequest> sessions;     ///< archived sessions of Claude Code
    std::vector<DeletionRequest> system;       ///< only the privileged helper may remove these

    static CleanBatches of(const CleanupScanResult& result, const std::set<std::string>& selectedPaths);
};

} // namespace norvale
