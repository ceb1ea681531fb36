#pragma once

#include "AccessSnapshot.h"
#include "CleanupScanResult.h"
#include "RuleSet.h"

#include <Tasks/Task.h>

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// Finds what the rules call junk. Only reads the disk; made anew for every scan.
class CleanupEngine {
public:
    /// `home` must be free of links. The excluded folders are never found. `tempBase` stands for "/private/tmp".
    CleanupEngine(RuleSet rules, std::string home, const std::vector<std::string>& excludedFolders,
                  std::optional<std::string> tempBase = {});

    /// Calls `progress` on the main thread with each rule's title when its turn comes. Nothing when the task was
    /// cancelled. The engine needn't outlive the call.
    mac::Task<std::optional<CleanupScanResult>> scan(AccessSnapshot access,
                                                     std::function<void(const std::string& title)> progress = {}) const;

    /// Why the rule can't be scanned with this access; nothing when it can.
    std::optional<GroupStatus> precheck(const CleanupRule& rule, const AccessSnapshot& access) const;

    const std::string& home() const { return home_; }
    bool isExcluded(const std::string& path) const { return excludedPaths_.contains(path); }
    /// Apple's folder names when the rule must leave them alone for want of Full Disk Access.
    NamePatterns skippedNames(const CleanupRule& rule, const AccessSnapshot& access) const;

private:
    static mac::Task<std::optional<CleanupScanResult>> run(CleanupEngine engine, AccessSnapshot access,
                                                           std::function<void(const std::string&)> progress);

    RuleSet rules_;
    std::string home_;
    std::set<std::string> excludedPaths_;
    std::optional<std::string> tempBase_;
};

} // namespace norvale
