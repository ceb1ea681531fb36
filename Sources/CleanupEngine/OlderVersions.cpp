/*
 * Finds entries that a newer version beside them replaces, and decides whether one must stay.
 * Names are split into a family and number components, and only names of the same family are
 * compared. At each call, reasonToStay reads the keep links and the running programs afresh and
 * puts both through isKept.
 */
#include "OlderVersions.h"

#include "Log.h"

#include <Files/Attributes.h>
#include <Files/Path.h>
#include <SafeDelete/HomePaths.h>
#include <SafeDelete/PathRules.h>
#include <Services/Process.h>
#include <Text/Characters.h>

#include <algorithm>
#include <charconv>
#include <map>

namespace norvale::OlderVersions {
namespace {

/// A digit with an accent on it is another character.
bool isDigit(std::string_view name, std::size_t index) {
    if (index >= name.size() || name[index] < '0' || name[index] > '9') return false;
    return mac::firstCharacters(name.substr(index), 1).size() == 1;
}

// Gives 0 for a run of digits too large for 64 bits.
std::int64_t numberFrom(std::string_view digits) {
    std::int64_t number = 0;
    const auto read = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return read.ec == std::errc() ? number : 0;
}

/// A missing component counts as 0: "1.2" and "1.2.0" are equal.
bool isOlder(std::vector<std::int64_t> left, std::vector<std::int64_t> right) {
    const std::size_t size = std::max(left.size(), right.size());
    left.resize(size);
    right.resize(size);
    return left < right;
}

} // namespace

// "tool-1.10-beta" becomes the family "tool-#-beta" with the components 1 and 10. Only the first
// number counts: "py3-1.2" gives the family "py#-1.2".
std::optional<Version> parseVersion(const std::string& name) {
    std::size_t position = 0;
    while (position < name.size() && !isDigit(name, position))
        ++position;
    if (position == name.size()) return {};

    Version version{.family = name.substr(0, position) + "#"};
    while (true) {
        const std::size_t start = position;
        while (isDigit(name, position))
            ++position;
        version.components.push_back(numberFrom(std::string_view(name).substr(start, position - start)));
        // A dot belongs to the number only when a digit follows, so "tool-1.2.zip" keeps ".zip" in
        // its family.
        const bool goesOn = position < name.size() && name[position] == '.' && isDigit(name, position + 1);
        if (!goesOn) break;
        ++position;
    }
    version.family += name.substr(position);
    return version;
}

std::set<std::string> olderVersionNames(const std::vector<std::string>& names) {
    std::map<std::string, Version> versions;
    std::map<std::string, std::vector<std::int64_t>> newest;
    for (const std::string& name : names) {
        const auto version = parseVersion(name);
        if (!version) continue;
        versions.emplace(name, *version);
        auto& best = newest[version->family];
        // A new family starts with an empty list, which isOlder pads with zeros, so a version
        // above 0 replaces it.
        if (isOlder(best, version->components)) best = version->components;
    }
    std::set<std::string> older;
    // This needs the newest of each family, known only after the first pass. Equal versions such
    // as "1.2" and "1.2.0" both stay out of the result.
    for (const auto& [name, version] : versions)
        if (isOlder(version.components, newest[version.family])) older.insert(name);
    return older;
}

// One bad link gives up the whole list, since the version it leads to would otherwise look unused.
// A rule without links gets an empty list, not a failure.
std::optional<std::vector<std::string>> keepLinkTargets(const CleanupRule& rule, const std::string& home) {
    std::vector<std::string> targets;
    for (const std::string& link : rule.keepLinks) {
        const std::string path = pathInHome(link, home);
        const auto status = mac::fileStatus(path);
        const auto target = mac::realPath(path);
        if (!status || !status->isLink() || !target) {
            Log::cleanup.error("Older versions: " + rule.id + " keep link " + link +
                               " is not a readable link; nothing listed");
            return std::nullopt;
        }
        targets.push_back(*target);
    }
    return targets;
}

bool isKept(const std::string& version, const std::vector<std::string>& targets) {
    // The targets are resolved paths, so the version is resolved too before they are compared.
    const std::string path = mac::realPath(version).value_or(version);
    return std::ranges::any_of(targets, [&](const std::string& target) { return isSameOrInside(target, path); });
}

std::optional<SkipReason> reasonToStay(const std::string& version, const Found& found, const std::string& home) {
    const auto targets = keepLinkTargets(found.rule, home);
    // An unreadable keep link counts as a reason to stay.
    if (!targets || isKept(version, *targets)) return SkipReason::changedSinceScan;
    std::vector<std::string> running;
    for (const pid_t pid : mac::ProcessList::allPIDs())
        if (auto path = mac::ProcessList::executablePath(pid)) running.push_back(std::move(*path));
    return isKept(version, running) ? std::optional(SkipReason::running(found.program)) : std::nullopt;
}

} // namespace norvale::OlderVersions
