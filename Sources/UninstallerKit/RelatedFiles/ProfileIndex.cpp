/*
 * Turns the profiles inside out: tables lead from an identifier, executable, name, group or path
 * to the places of the apps that have it. Searches shorten the text they are given from its end
 * and look up what remains, so their cost follows the length of the text and not the number of
 * apps. Keys must be made the same way when filling and when asking. The tables are filled once,
 * in the constructor.
 */
#include "ProfileIndex.h"

#include "EntryNames.h"

#include <SafeDelete/PathRules.h>
#include <Text/Compare.h>

#include <algorithm>
#include <climits>

namespace norvale {
namespace {

// A shorter beginning such as "com.example" names a developer and would draw in the files of all
// his apps.
constexpr std::size_t fewestPartsOfParent = 3;

template <class Table>
const auto& valuesIn(const Table& table, const std::string& key) {
    // Look-ups return references, so a missing key needs an empty value that outlives the call.
    static const typename Table::mapped_type none;
    const auto found = table.find(key);
    return found == table.end() ? none : found->second;
}

/// Each app counts once, with the match that came first.
void addNewApps(std::vector<ProfileIndex::Match>& matches, const std::vector<ProfileIndex::Match>& more) {
    for (const ProfileIndex::Match& match : more)
        if (std::ranges::find(matches, match.app, &ProfileIndex::Match::app) == matches.end()) matches.push_back(match);
}

} // namespace

ProfileIndex::ProfileIndex(const std::vector<AppProfile>& profiles) {
    for (std::size_t app = 0; app < profiles.size(); ++app) {
        const AppProfile& profile = profiles[app];
        for (const std::string& identifier : profile.identifiers)
            identifiers_[mac::lowercased(identifier)].push_back({app, identifier});
        // An empty name would stand under an empty key and tells nothing about a report.
        for (const std::string& executable : profile.executableNames)
            if (!executable.empty()) executables_[canonicalName(executable)].push_back({app, executable});
        // Stored as they are, so they must already have the form of the keys that withName is
        // asked with.
        for (const std::string& name : profile.matchNames)
            names_[name].push_back(app);
        for (const std::string& name : AppProfile::namesWithoutNumber(profile.app))
            if (const auto key = AppProfile::nameKey(name)) numberedNames_[*key].push_back(app);
        for (const std::string& group : profile.appGroups)
            groups_[group].push_back(app);
        paths_[canonicalName(standardizedPath(profile.app.path()))].push_back(app);
    }
}

std::vector<ProfileIndex::Match> ProfileIndex::carriedIdentifiers(std::string_view name) const {
    const std::string lower = mac::lowercased(name), stem = mac::lowercased(withoutEntrySuffix(name));
    std::vector<Match> matches;
    // "com.example.app.helper.plist" is tried whole, then as "com.example.app.helper" and
    // "com.example.app"; "com.example" has too few parts. Going from long to short puts the
    // longest match first, on which EntryClaims relies. A dot at the start ends the loop before
    // end - 1 can wrap round.
    for (std::size_t end = lower.size(); end != lower.npos && end > 0; end = lower.rfind('.', end - 1)) {
        const std::string identifier = lower.substr(0, end);
        const auto& found = valuesIn(identifiers_, identifier);
        // Lets short identifiers match in full: "longhand.plist" has the stem "longhand", which
        // counts in spite of its single part.
        const bool isWhole = identifier == lower || identifier == stem;
        if (isWhole || identifierParts(identifier).size() >= fewestPartsOfParent) addNewApps(matches, found);
    }
    return matches;
}

std::vector<ProfileIndex::Match> ProfileIndex::crashedExecutables(const std::string& name) const {
    const std::string report = canonicalName(name);
    std::vector<Match> matches;
    // What follows the program's name is cut off at one separator after another: "Long-hand_1.ips"
    // is tried as "Long-hand_1", "Long-hand" and "Long". Executables may hold separators
    // themselves, so the longest beginning goes first.
    for (std::size_t end = report.find_last_of("-_."); end != report.npos && end > 0;
         end = report.find_last_of("-_.", end - 1))
        addNewApps(matches, valuesIn(executables_, report.substr(0, end)));
    return matches;
}

std::vector<ProfileIndex::Match> ProfileIndex::withIdentifier(const std::string& identifier) const {
    std::vector<Match> matches;
    // An app may list one identifier in two spellings; this keeps it from being returned twice.
    addNewApps(matches, valuesIn(identifiers_, mac::lowercased(identifier)));
    return matches;
}

const ProfileIndex::Apps& ProfileIndex::withName(const std::string& nameKey) const { return valuesIn(names_, nameKey); }

const ProfileIndex::Apps& ProfileIndex::withNumberedName(const std::string& nameKey) const {
    return valuesIn(numberedNames_, nameKey);
}

const ProfileIndex::Apps& ProfileIndex::withGroup(const std::string& group) const { return valuesIn(groups_, group); }

ProfileIndex::Apps ProfileIndex::around(const std::string& path) const {
    const std::string inside = canonicalName(path);
    Apps apps;
    // Files name paths of any length; nothing lies deeper than the longest that can be opened.
    for (std::size_t end = inside.rfind('/', PATH_MAX); end != inside.npos && end > 0; end = inside.rfind('/', end - 1))
        std::ranges::copy(valuesIn(paths_, inside.substr(0, end)), std::back_inserter(apps));
    return apps;
}

} // namespace norvale
