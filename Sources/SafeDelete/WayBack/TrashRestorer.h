#pragma once

#include "TrashRecord.h"

#include <CoreKit/Log.h>

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

struct TrashRestoreReport {
    struct Failure {
        std::string name;
        std::string reason;
        bool operator==(const Failure&) const = default;
    };

    std::vector<TrashedItem> restored;
    std::vector<Failure> failed;
    std::vector<std::string> blocked; ///< when not empty, nothing was moved: why, for the user

    bool operator==(const TrashRestoreReport&) const = default;
};

/// Puts files back from the running user's Trash to where they were.
struct TrashRestorer {
    std::string home;
    /// Whether an item may return to its original path, given that and the home folder.
    std::function<bool(const std::string& original, const std::string& home)> isAllowedDestination;
    LogChannel log;
    /// Receives one line for each item that was put back.
    std::function<void(std::string_view)> note;

    /// Why items can't be put back, for the user; empty when all can.
    std::vector<std::string> blockers(const std::vector<TrashedItem>& items) const;

    /// Moves all items back, or none when one is blocked.
    TrashRestoreReport putBack(const std::vector<TrashedItem>& items) const;

private:
    std::optional<std::string> blocker(const TrashedItem& item) const;
};

} // namespace norvale
