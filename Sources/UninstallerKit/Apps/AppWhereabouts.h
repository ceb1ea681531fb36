#pragma once

#include <Services/KnownApplications.h>

#include <functional>
#include <string>
#include <vector>

namespace norvale {

/// Where on the Mac apps lie, also far from the application folders, but for those that the user threw away.
struct AppWhereabouts {
    /// Looks through all disks: for workers.
    using Find = std::function<mac::KnownApplications()>;

    mac::KnownApplications known;
    std::string home;

    /// The apps with this identifier, in any letter case.
    std::vector<std::string> apps(const std::string& identifier) const;
};

} // namespace norvale
