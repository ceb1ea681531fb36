#pragma once

#include <string>
#include <sys/types.h>

namespace norvale {

/// A running app: what it takes to quit it, wait for its end or open it again.
struct OpenApp {
    pid_t pid = 0; ///< its identity in lists
    std::string bundlePath;

    /// "Mail" for "/Applications/Mail.app".
    std::string displayName() const;

    bool operator==(const OpenApp&) const = default;
};

/// The same for any program: the last component of its path, without one ".app" at the end.
std::string appDisplayName(std::string_view path);

} // namespace norvale
