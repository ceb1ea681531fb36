#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

/// Compares the version numbers in names that otherwise agree: "tool-1.9" is older than "tool-1.10".
namespace norvale::OlderVersions {

struct Version {
    std::string family; ///< the name with "#" for the number
    std::vector<std::int64_t> components;

    bool operator==(const Version&) const = default;
};

/// The first number in a name, with what belongs to it; nothing when there is none.
std::optional<Version> parseVersion(const std::string& name);

/// The names that a newer version beside them replaces.
std::set<std::string> olderVersionNames(const std::vector<std::string>& names);

} // namespace norvale::OlderVersions
