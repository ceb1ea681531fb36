#pragma once

#include "CleanupEngine.h"
#include "RuleRoots.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// Finds the items of one rule. Blocks: for workers.
class GroupScan {
public:
    GroupScan(const CleanupEngine& engine, const AccessSnapshot& access, const CleanupRule& rule);

    /// Nothing when the task was cancelled.
    std::optional<CleanupGroup> run(const std::vector<ResolvedRoot>& roots);

private:
    using Items = std::vector<CleanupItem>;

    std::optional<CleanupGroup> scanFolders(const std::vector<ResolvedRoot>& roots);
    std::optional<CleanupGroup> scanClaudeSessions(const std::vector<ResolvedRoot>& roots);

    void add(const ScanReport& walk);
    Items rootItem(const ScanReport& walk) const;
    Items childItems(const ScanReport& walk) const;
    Items brokenPlistItems(const ScanReport& walk) const;
    Items olderVersionItems(const ScanReport& walk) const;

    /// Where the rule's keep links lead to; nothing when one can't be read.
    std::optional<std::vector<std::string>> keepLinkTargets() const;
    bool isLeftOut(const ScanItem& entry) const;
    bool isLinkedRoot(const std::string& root) const;
    std::int64_t appleSettingsCount(const std::string& root) const;

    const CleanupEngine& engine_;
    const CleanupRule& rule_;
    NamePatterns skippedNames_;
    FileScanner scanner_;
    CleanupGroup group_;
};

} // namespace norvale
