#pragma once

#include <Services/PowerAssertions.h>

#include <functional>
#include <optional>
#include <string>
#include <sys/types.h>
#include <vector>

namespace norvale {

/// A program that keeps the Mac awake. One that does so for two reasons counts twice.
struct SleepBlocker {
    pid_t pid = 0;
    std::string name;   ///< of the app or program; "pid 12" when nobody knows
    std::string reason; ///< in the program's own words; may be empty

    /// By name. Nothing when the system doesn't tell.
    static std::optional<std::vector<SleepBlocker>> current();

    /// Those among all assertions: neither of macOS itself, nor of other kinds. `pathOf` knows the programs' paths.
    static std::vector<SleepBlocker> among(const std::vector<mac::PowerAssertion>& assertions,
                                           const std::function<std::optional<std::string>(pid_t)>& pathOf);

    bool operator==(const SleepBlocker&) const = default;
};

} // namespace norvale
