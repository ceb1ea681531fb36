#pragma once

#include <UninstallerKit/DiskSize.h>
#include <UninstallerKit/InstalledApp.h>
#include <UninstallerKit/LeftoverGroup.h>
#include <UninstallerKit/RelatedFileFinder.h>

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

/// What a scan has found so far. It comes in steps: the apps, their sizes, their files, the sizes of these.
struct AppFindings {
    std::vector<InstalledApp> apps;
    std::unordered_map<std::string, std::int64_t> appSizes;                ///< of the apps alone, by path
    RelatedFiles related;                                                  ///< by the app's path
    std::unordered_map<std::string, std::vector<std::string>> identifiers; ///< of each app and what it carries
    std::vector<LeftoverGroup> leftovers;
    std::unordered_map<std::string, MeasuredSize> itemSizes; ///< of related files and leftovers, by path

    /// Empty when the app has none.
    const std::vector<RelatedItem>& relatedItems(const InstalledApp& app) const;

    // Sizes. Nothing while they aren't known.
    std::optional<std::int64_t> appBytes(const InstalledApp& app) const;
    std::optional<MeasuredSize> itemSize(const RelatedItem& item) const;
    /// The app with the files that belong to it alone.
    std::optional<std::int64_t> totalBytes(const InstalledApp& app) const;

    // Sums of what is known
    std::int64_t itemBytes(const RelatedItem& item) const;
    /// Of the files that belong to this app alone.
    std::int64_t relatedBytes(const InstalledApp& app) const;
    std::int64_t groupBytes(const LeftoverGroup& group) const;

    const InstalledApp* app(const std::string& path) const;
    const LeftoverGroup* leftover(const std::string& id) const;
};

} // namespace norvale
