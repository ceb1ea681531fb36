#pragma once

#include "RuleSet.h"

#include <SafeDelete/SkipReason.h>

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

/// Where the rule's keep links lead to; nothing when one can't be read.
std::optional<std::vector<std::string>> keepLinkTargets(const CleanupRule& rule, const std::string& home);
/// Whether one of them leads to the version, or into it.
bool isKept(const std::string& version, const std::vector<std::string>& targets);

/// A version that a rule has found.
struct Found {
    CleanupRule rule;
    std::string program; ///< whose it is, for the user: "Example Tool"
};

/// Why it must stay now, if so: a keep link leads to it, or a program runs from it. A sandbox hides the latter.
std::optional<SkipReason> reasonToStay(const std::string& version, const Found& found, const std::string& home);

} // namespace norvale::OlderVersions
