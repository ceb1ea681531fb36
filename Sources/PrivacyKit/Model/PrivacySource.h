#pragma once

#include "PrivacyTraceKind.h"
#include "TraceReading.h"

#include <chrono>
#include <compare>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// Whether a browser profile syncs a kind of data with an account.
enum class TraceSync : std::uint8_t { on, off, unknown };

/// Why a trace that exists can't be removed.
struct TraceLock {
    enum class Kind : std::uint8_t {
        unreadable,
        synced,       ///< removed here, it would come back from the account
        notSupported, ///< this place can't remove the kind
    };

    Kind kind = Kind::notSupported;
    TraceFailure failure{}; ///< when unreadable

    bool operator==(const TraceLock&) const = default;
};

/// One kind at one place.
struct PrivacyTrace {
    PrivacyTraceKind kind{};
    TraceReading reading;

    bool operator==(const PrivacyTrace&) const = default;
};

/// What a trace is checked, removed and reported under.
struct PrivacyTraceID {
    std::string sourceID;
    PrivacyTraceKind kind{};

    auto operator<=>(const PrivacyTraceID&) const = default;
};

/// One place that keeps traces: Safari, a profile of Chrome, or the system's lists of recent items.
struct PrivacySource {
    std::string id; ///< the same in each scan: "com.google.Chrome/Default"
    std::optional<std::string> bundleID;
    std::string name;
    std::optional<std::string> profileName; ///< only where a browser has several
    bool isRunning = false;                 ///< when the scan started
    std::optional<TraceSync> historySync;   ///< of the history and the searches
    std::optional<TraceSync> formSync;
    std::optional<std::string> folder; ///< of a browser profile
    std::set<PrivacyTraceKind> removableKinds;
    std::vector<PrivacyTrace> traces;

    bool operator==(const PrivacySource&) const = default;

    /// "Google Chrome (Work)" where there are several profiles.
    std::string fullName() const;
    /// What stands in the way of removing one of its traces, if anything.
    std::optional<TraceLock> lock(const PrivacyTrace& trace) const;
    /// Whether there is something to remove and nothing in the way.
    bool canRemove(const PrivacyTrace& trace) const;
};

struct PrivacyScan {
    std::vector<PrivacySource> sources; ///< Safari, the profiles of Chrome, the recent items
    std::chrono::nanoseconds duration{};
};

} // namespace norvale
