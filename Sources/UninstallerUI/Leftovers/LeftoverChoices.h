#pragma once

#include "AppScan.h"
#include "UninstallEnvironment.h"

#include <UninstallerKit/UninstallLocks.h>

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// Which leftovers the user chose to remove. What can't go now doesn't count as chosen. Main thread only.
class LeftoverChoices {
public:
    LeftoverChoices(const UninstallEnvironment& environment, const AppScan& scan) :
        environment_(environment), scan_(scan) {}

    std::optional<ItemLock> lock(const RelatedItem& item) const;
    /// Whether it can go, if only by the user's hand in the Finder.
    bool canRemove(const RelatedItem& item) const;
    /// Whether any of its files can.
    bool canRemove(const LeftoverGroup& group) const;
    bool isMarked(const LeftoverGroup& group) const;
    /// Ignored for a group that can't be removed.
    void setMarked(const LeftoverGroup& group, bool isMarked);

    // What a removal would take
    std::vector<LeftoverGroup> groups() const;
    std::int64_t bytes() const;
    int finderItemCount() const;
    int stayingItemCount() const;

    void clear() { marked_ = Ids(); }
    /// Once the leftovers were found anew.
    void forgetMissing();
    /// Takes out those whose app has come back since the scan. `notice` says so until the user marks something.
    void deselectInstalled(const AppWhereabouts& whereabouts);
    const std::optional<std::string>& notice() const { return notice_; }

private:
    using Ids = std::set<std::string>;

    const UninstallEnvironment& environment_;
    const AppScan& scan_;
    mac::Observed<Ids> marked_;
    mac::Observed<std::optional<std::string>> notice_;
};

} // namespace norvale
