/*
 * Gathers the reasons for which apps may own an entry of a Library folder. The kinds of match that
 * a location allows are tried in turn, each asking the ProfileIndex and adding claims to one
 * Found. A claim by identifier also asks the lookup whether the entry belongs to an installed app
 * without a profile, and one such finding voids the claims of all kinds. The lookup's answers are
 * kept for the life of the object, so later changes on disk go unseen. Choosing among the claims
 * is left to the caller.
 */
#include "EntryClaims.h"

#include "EntryNames.h"
#include "SystemEntries.h"

#include <Files/Path.h>
#include <SafeDelete/PathRules.h>
#include <Text/Characters.h>
#include <Text/Compare.h>

#include <algorithm>
#include <unordered_set>

namespace norvale {
namespace {

// An identifier is as strong as it is long; these are stronger than any.
constexpr std::size_t liesInApp = 10'000, associatedWithApp = 5'000;

bool isApples(const std::string& name) { return mac::lowercased(name).starts_with("com.apple."); }

/// What a table of the listing says of an entry; null when nothing.
template <class Table>
const typename Table::mapped_type* valueOf(const std::string& entry, const Table& table) {
    const auto found = table.find(entry);
    return found == table.end() ? nullptr : &found->second;
}

} // namespace

// Entries of the system get no key, so a name match can't hand them to an app. Plugins lose
// whatever extension they have, other entries only a known suffix.
std::optional<std::string> EntryClaims::nameKeyOf(const std::string& entry, RelatedCategory category) {
    if (isApples(entry) || isSystemEntry(category, entry)) return {};
    return AppProfile::nameKey(category == RelatedCategory::plugins ? std::string_view(mac::withoutExtension(entry))
                                                                    : withoutEntrySuffix(entry));
}

struct EntryClaims::Found {
    std::vector<Claim> claims;
    bool isOfUnlistedApp = false;

    /// Only the first claim of an app counts.
    void add(Claim claim) {
        // Later claims of the same app are dropped even when stronger, so the order in which kinds
        // and reasons are tried matters.
        if (std::ranges::find(claims, claim.app, &Claim::app) == claims.end()) claims.push_back(std::move(claim));
    }
};

std::optional<std::vector<Claim>> EntryClaims::of(const LocationListing& listing, const std::string& entry) {
    Found found;
    for (MatchKind kind : listing.location.kinds)
        addByKind(kind, listing, entry, found);
    // Nothing and an empty list differ: nothing tells the caller to leave the entry alone, while
    // an empty list still lets a launchd job be traced through its program.
    if (found.isOfUnlistedApp) return {};
    std::ranges::sort(found.claims, {}, &Claim::app);
    return std::move(found.claims);
}

void EntryClaims::addByKind(MatchKind kind, const LocationListing& listing, const std::string& entry, Found& found) {
    using enum MatchKind;
    switch (kind) {
    case bundleID: addCarried(entry, {}, found); break;
    case name:
        if (auto key = nameKeyOf(entry, listing.location.category))
            for (std::size_t app : index_.withName(*key))
                found.add({app, MatchConfidence::name, 0, "name"});
        break;
    case appGroup:
        for (std::size_t app : index_.withGroup(entry))
            found.add({app, MatchConfidence::exact, mac::characterCount(entry), "app group " + entry});
        break;
    case crashReport:
        for (const auto& [app, program] : index_.crashedExecutables(entry))
            found.add({app, MatchConfidence::exact, mac::characterCount(program), "crash report of " + program});
        break;
    case launchd:
        // The job goes before the file's name, so an app that holds the program keeps the strength
        // 10,000 and not the mere length of its identifier.
        if (const LaunchdInfo* job = valueOf(entry, listing.launchd)) addByJob(*job, found);
        addCarried(entry, {}, found);
        break;
    case pluginBundle:
        if (const std::string* plugin = valueOf(entry, listing.bundleIdentifiers); plugin && !isApples(*plugin))
            addCarried(*plugin, "plugin " + *plugin, found);
        break;
    case receipt:
        // around() tries only what stands before a slash, hence the one added at the end:
        // "Applications/Longhand.app" becomes "/Applications/Longhand.app/" and finds the app
        // itself. The bare prefix "Applications" finds none.
        if (const std::string* prefix = valueOf(entry, listing.installPaths); prefix && !isApples(entry))
            for (std::size_t app : index_.around(standardizedPath("/" + *prefix) + "/"))
                found.add({app, MatchConfidence::exact, liesInApp, "installed by package"});
        break;
    }
}

/// Without a reason of its own, a claim names the identifier.
void EntryClaims::addCarried(const std::string& name, const std::string& reason, Found& found) {
    const Matches matches = index_.carriedIdentifiers(name);
    // Asked before the claims are added, but it doesn't stop them: of() throws them all away once
    // the flag is set.
    if (isOfUnlistedApp(name, matches)) found.isOfUnlistedApp = true;
    for (const auto& [app, identifier] : matches)
        found.add({app, MatchConfidence::exact, mac::characterCount(identifier),
                   reason.empty() ? "bundle ID " + identifier : reason});
}

void EntryClaims::addByJob(const LaunchdInfo& job, Found& found) const {
    if (job.program)
        for (std::size_t app : index_.around(*job.program))
            found.add({app, MatchConfidence::exact, liesInApp, "launchd program inside app"});
    // Lowercased to match the index, and a set so that spellings differing only in case count
    // once.
    std::unordered_set<std::string> associated;
    for (const std::string& identifier : job.associatedIdentifiers)
        associated.insert(mac::lowercased(identifier));
    for (const std::string& identifier : associated)
        for (const auto& [app, unused] : index_.withIdentifier(identifier)) {
            // The set has no fixed order, so the reason names the first match in the app's own
            // list and stays the same from run to run. There is always one, as the index found the
            // app by such an identifier.
            const auto first = std::ranges::find_if(profiles_[app].identifiers, [&](const std::string& own) {
                return associated.contains(mac::lowercased(own));
            });
            found.add({app, MatchConfidence::exact, associatedWithApp, "launchd associated " + *first});
        }
}

/// "com.example.app.beta.plist" is a file of "com.example.app" only when there is no app "com.example.app.beta".
bool EntryClaims::isOfUnlistedApp(const std::string& name, const Matches& matches) {
    if (matches.empty()) return false;
    const std::string lower = mac::lowercased(name);
    // The first match is the longest, so only longer beginnings of the name can point to a more
    // specific app.
    const std::size_t shortest = mac::lowercased(matches.front().text).size();
    // With "com.example.app" matched (15 characters), "com.example.app.beta.plist" is asked for at
    // 26 and at 20 characters, then the loop ends. A hit at 20 means an app "com.example.app.beta"
    // may own the file.
    for (std::size_t end = lower.size(); end != lower.npos && end > shortest; end = lower.rfind('.', end - 1))
        if (isUnlistedApp(lower.substr(0, end), matches)) return true;
    return false;
}

bool EntryClaims::isUnlistedApp(const std::string& identifier, const Matches& matches) {
    // One installed path outside all the matched apps is enough. A helper inside a matched app
    // also has an identifier of its own, but doesn't count as another app.
    return std::ranges::any_of(appsWithIdentifier(identifier), [&](const std::string& path) {
        return std::ranges::none_of(
            matches, [&](const ProfileIndex::Match& match) { return isPartOf(path, profiles_[match.app].app); });
    });
}

/// Whether it lies inside the app, or inside a copy, such as that on the disk image which the app came on.
bool EntryClaims::isPartOf(const std::string& path, const InstalledApp& app) {
    const auto isAround = [&](const std::string& whole) { return isSameOrInside(path, whole); };
    return isAround(app.path()) ||
           (app.bundleIdentifier && std::ranges::any_of(appsWithIdentifier(*app.bundleIdentifier), isAround));
}

const std::vector<std::string>& EntryClaims::appsWithIdentifier(const std::string& identifier) {
    // The map keeps its values in place when it grows. isUnlistedApp needs this: it walks one
    // returned list while isPartOf asks for further identifiers and so adds to the map.
    const auto [asked, isNew] = askedIdentifiers_.try_emplace(identifier);
    if (isNew) asked->second = lookup_(identifier);
    return asked->second;
}

} // namespace norvale
