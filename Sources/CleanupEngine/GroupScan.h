/*
 * Holds the state of scanning a single rule: what it asks, what it skips and the group it fills.
 * An object is good for one call of run, because the group is moved out at the end.
 */
#pragma once

#include "Claims.h"
#include "CleanupEngine.h"

#include <expected>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// Finds the items of one rule. Blocks: for workers.
class GroupScan {
public:
    // Keeps references to the engine, the rule and the claims, so these must outlive the object.
    // The access is only read here.
    GroupScan(const CleanupEngine& engine, const AccessSnapshot& access, const CleanupRule& rule, Claims& claims);

    /// Nothing when the task was cancelled.
    std::optional<CleanupGroup> run(const std::vector<ResolvedRoot>& roots);

private:
    using Items = std::vector<CleanupItem>;

    std::optional<CleanupGroup> scanFolders(const std::vector<ResolvedRoot>& roots);
    std::optional<CleanupGroup> scanClaudeSessions(const std::vector<ResolvedRoot>& roots);

    // The report names its root and entries by the given path, even if that leads through a link.
    std::expected<ScanReport, FileScanError> measure(const std::string& root) const;
    // Called once for each root that was walked; items and counts add up.
    void add(const ScanReport& walk);
    Items rootItem(const ScanReport& walk) const;
    Items childItems(const ScanReport& walk) const;
    Items brokenPlistItems(const ScanReport& walk) const;
    Items olderVersionItems(const ScanReport& walk) const;

    /// It is Norvale's own, or another rule's.
    bool isTaken(const std::string& path) const;
    bool isLinkedRoot(const std::string& root) const;
    std::int64_t appleSettingsCount(const std::string& root) const;

    const CleanupEngine& engine_;
    const CleanupRule& rule_;
    // Shared with the scans of the other rules and changed by asking, so two scans mustn't use it
    // at once.
    Claims& claims_;
    // Empty when nothing has to be left out for want of Full Disk Access.
    NamePatterns skippedNames_;
    CleanupGroup group_;
};

} // namespace norvale
