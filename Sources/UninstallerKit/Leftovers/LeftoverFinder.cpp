/*
 * Finds files whose names carry the identifier of an app that is no longer there. The search first
 * collects what counts as installed, then takes each entry of the searched locations through
 * claimed paths, name, ownership and launchd job. What remains is grouped by a shortened
 * identifier, dated, given a hint about a related app and sorted. Ownership is judged broadly, so
 * a file with a doubtful owner stays out of the result.
 */
#include "LeftoverFinder.h"

#include "EntryNames.h"
#include "LeftoverNames.h"
#include "RelatedAppHint.h"

#include <Files/Attributes.h>
#include <Files/Path.h>
#include <SafeDelete/PathRules.h>
#include <Text/Compare.h>
#include <Text/Lists.h>

#include <algorithm>
#include <chrono>
#include <unordered_map>

namespace norvale {
namespace {

constexpr std::string_view ignoredIdentifiers[] = {"org.swift", "main.kts", "org.freedesktop"};
constexpr auto recentAge = std::chrono::days(30);

// The dot keeps whole parts together: "com.example.tool.beta" is a child of "com.example.tool",
// "com.example.toolbox" is not. Both texts must have the same case.
bool isSameOrChild(const std::string& identifier, std::string_view parent) {
    return identifier.starts_with(parent) && (identifier.size() == parent.size() || identifier[parent.size()] == '.');
}

// Entries are judged by their names alone, so only locations that match by an identifier are of
// use.
bool isSearched(const RelatedLocation& location) {
    return location.category != RelatedCategory::plugins && location.category != RelatedCategory::receipts &&
           (location.allows(MatchKind::bundleID) || location.allows(MatchKind::appGroup) ||
            location.allows(MatchKind::launchd));
}

/// Whether the plug-ins there come without an app. Others may be what an app has left.
bool holdsPluginsWithoutApp(const RelatedLocation& location) {
    return location.directory.contains("/Library/Audio/Plug-Ins/") ||
           location.directory.ends_with("/Library/Screen Savers");
}

/// Tells whether an app of an identifier is on the Mac.
class InstalledApps {
public:
    // Keeps a reference to `isInstalled`, which must outlive this object. The identifiers are
    // stored in lower case, and lookups have to lower theirs too.
    InstalledApps(const std::vector<InstalledIdentity>& installed, const std::vector<std::string>& ownIdentifiers,
                  const LeftoverFinder::InstalledCheck& isInstalled) :
        isInstalled_(isInstalled) {
        for (const InstalledIdentity& app : installed)
            for (const std::string& identifier : app.identifiers)
                addWithParents(mac::lowercased(identifier));
        for (const std::string& identifier : ownIdentifiers)
            own_.push_back(mac::lowercased(identifier));
    }

    /// All that is by the developer of this identifier counts as installed.
    void addDeveloper(const std::string& identifier) {
        // The prefixes run from long to short, so the last has two parts: "com.example.synth" adds
        // "com.example", which mayOwn then meets as a prefix of "com.example.other". An identifier
        // with a single part adds nothing. Call this before the first mayOwn, whose answers are
        // remembered.
        const auto prefixes = LeftoverFinder::identifierPrefixes(mac::lowercased(identifier));
        if (!prefixes.empty()) identifiers_.insert(prefixes.back());
    }

    /// Also whether its parent is an app's identifier, or it the parent of one.
    bool mayOwn(const std::string& identifier) {
        // Three ways to have an owner. With "com.example.tool.helper" installed,
        // "com.example.tool" is found among the parents; with "com.example.tool" installed,
        // "com.example.tool.beta" is found by its prefixes. The app's own identifiers count in
        // both directions. The prefixes keep their case, since the callback gets them as they are
        // written.
        const std::string lower = mac::lowercased(identifier);
        const bool isOwn = std::ranges::any_of(
            own_, [&](const std::string& own) { return isSameOrChild(lower, own) || isSameOrChild(own, lower); });
        return isOwn || parents_.contains(lower) ||
               std::ranges::any_of(LeftoverFinder::identifierPrefixes(identifier),
                                   [&](const std::string& prefix) { return isInstalled(prefix); });
    }

private:
    void addWithParents(const std::string& identifier) {
        identifiers_.insert(identifier);
        // "com.example.tool" adds "com.example" and "com". A dot at the very start ends the loop:
        // `dot - 1` would wrap around there and find the same dot again without end.
        for (std::size_t dot = identifier.rfind('.'); dot != identifier.npos && dot > 0;
             dot = identifier.rfind('.', dot - 1))
            parents_.insert(identifier.substr(0, dot));
    }

    /// Each identifier is asked for once: many files share their parents.
    bool isInstalled(const std::string& identifier) {
        // The answer is kept under the spelling that was asked for. What is added to
        // `identifiers_` later doesn't change it.
        const auto [answer, isNew] = answers_.try_emplace(identifier);
        if (isNew) answer->second = identifiers_.contains(mac::lowercased(identifier)) || isInstalled_(identifier);
        return answer->second;
    }

    const LeftoverFinder::InstalledCheck& isInstalled_;
    std::unordered_set<std::string> identifiers_, parents_;
    std::vector<std::string> own_;
    std::unordered_map<std::string, bool> answers_;
};

/// The identifier of an entry that nobody owns any more.
std::optional<std::string> leftoverIdentifier(const std::string& entry, InstalledApps& installed) {
    // The cheap tests on the name come first; mayOwn is last because it may call the callback for
    // several prefixes.
    auto identifier = LeftoverNames::entryIdentifier(entry);
    if (!identifier) return {};
    const std::string lower = mac::lowercased(*identifier);
    if (LeftoverNames::isSystemIdentifier(lower)) return {};
    if (std::ranges::any_of(ignoredIdentifiers, [&](auto ignored) { return isSameOrChild(lower, ignored); })) return {};
    if (installed.mayOwn(*identifier)) return {};
    return identifier;
}

/// Whether the entry starts a command-line tool: no leftover, though no app owns it.
bool isJobOfTool(const LocationListing& listing, const std::string& entry) {
    // A job whose program no longer exists doesn't count as a tool's, so it can still be a
    // leftover.
    const auto job = listing.launchd.find(entry);
    const std::string program = job == listing.launchd.end() ? "" : job->second.program.value_or("");
    return (isStrictlyInside(program, "/opt") || isStrictlyInside(program, "/usr/local")) && mac::fileExists(program);
}

std::optional<mac::Date> lastModified(const std::vector<RelatedItem>& items) {
    std::optional<mac::Date> latest;
    // Items whose status can't be read are skipped. An empty optional is less than any date, so
    // the first date found replaces it; without one, the result stays empty.
    for (const RelatedItem& item : items)
        if (const auto status = mac::fileStatus(item.path()))
            latest =
                std::max(latest, std::optional<mac::Date>(std::chrono::floor<std::chrono::seconds>(status->modified)));
    return latest;
}

} // namespace

// A group without a date is never recent. The limit itself is excluded: exactly 30 days ago is no
// longer recent.
bool LeftoverGroup::isRecent(mac::Date now) const { return lastModified && now - *lastModified < recentAge; }

std::vector<std::string> LeftoverFinder::identifierPrefixes(std::string_view identifier) {
    std::vector<std::string> prefixes;
    // Stops at two parts, because a single one such as "com" would fit countless apps.
    for (auto parts = identifierParts(identifier); parts.size() > 1; parts.pop_back())
        prefixes.push_back(mac::joinedTexts(parts, "."));
    return prefixes;
}

bool LeftoverFinder::isInstalledAgain(const LeftoverGroup& group, const InstalledCheck& isInstalled) {
    // For "com.example.tool" this asks about "com.example.tool" and then "com.example", until one
    // is installed.
    const auto hasOwner = [&](const std::string& identifier) {
        return std::ranges::any_of(identifierPrefixes(identifier), isInstalled);
    };
    // The files' own identifiers may be longer than the group's: "com.example.tool.beta".
    return hasOwner(group.id) || std::ranges::any_of(group.items, [&](const RelatedItem& item) {
               return hasOwner(LeftoverNames::entryIdentifier(mac::lastComponent(item.path())).value_or(""));
           });
}

std::vector<LeftoverGroup> LeftoverFinder::find(const LibrarySnapshot& snapshot,
                                                const std::unordered_set<std::string>& claimedPaths,
                                                const std::vector<InstalledIdentity>& installed,
                                                const std::vector<std::string>& ownIdentifiers,
                                                const InstalledCheck& isInstalled) {
    InstalledApps apps(installed, ownIdentifiers, isInstalled);
    // Needs a pass of its own before the search: an ownership answer given earlier would be
    // remembered without these developers.
    for (const LocationListing& listing : snapshot.listings)
        if (holdsPluginsWithoutApp(listing.location))
            for (const auto& [entry, identifier] : listing.bundleIdentifiers)
                apps.addDeveloper(identifier);
    std::vector<LeftoverGroup> groups;
    // Holds positions rather than pointers, as `groups` moves its elements when it grows. They are
    // valid only until the groups are sorted.
    std::unordered_map<std::string, std::size_t> places; // by the lower-case key
    for (const LocationListing& listing : snapshot.listings) {
        if (!isSearched(listing.location)) continue;
        for (const std::string& entry : listing.entries) {
            std::string url = mac::joined(listing.location.directory, entry);
            if (claimedPaths.contains(url)) continue;
            const auto identifier = leftoverIdentifier(entry, apps);
            if (!identifier || isJobOfTool(listing, entry)) continue;
            const std::string key = LeftoverNames::groupKey(*identifier);
            // Spellings that differ only in case share a group; the first one met becomes its id.
            const auto [place, isNew] = places.try_emplace(mac::lowercased(key), groups.size());
            if (isNew) groups.push_back({.id = key});
            groups[place->second].items.push_back({.url = std::move(url),
                                                   .category = listing.location.category,
                                                   .reason = "leftover of " + key,
                                                   .isSystem = listing.location.isSystem,
                                                   .rootURL = listing.location.directory});
        }
    }

    // Built from all installed apps, so one object serves every group.
    const RelatedAppHint hint(installed);
    for (LeftoverGroup& group : groups) {
        mac::sortLikeFinder(group.items, &RelatedItem::url);
        group.lastModified = lastModified(group.items);
        group.relatedApp = hint.of(group.id);
    }
    mac::sortLikeFinder(groups, [](const LeftoverGroup& group) { return mac::lowercased(group.id); });
    return groups;
}

} // namespace norvale
