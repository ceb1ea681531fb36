/*
 * Finds the open app that an item may belong to, from the owners named in the request and from the
 * folder names in its path. `candidateNames` picks the telling names, and `owns` compares them
 * with each app in turn. Everything is compared in lower case, so both sides must be lowered
 * first.
 */
#include "RunningAppMatcher.h"

#include "PathRules.h"

#include <Text/Compare.h>

#include <algorithm>

namespace norvale::RunningAppMatcher {
namespace {

// Compared with lowered names, so entries must be in lower case.
constexpr std::string_view genericFolderNames[] = {
    "caches",
    "cache",
    "logs",
    "library",
    "application support",
    "code cache",
    "gpucache",
    "dawngraphitecache",
    "dawnwebgpucache",
    "data",
    "containers",
    "deriveddata",
    "models",
    "hub",
    "datasets",
};

/// Updates that Notion fetched lie in "Application Support/Caches/notion-updater".
void removeUpdaterSuffix(PathList& namesFromItem) {
    constexpr std::string_view suffix = "-updater";
    // The names run upwards from the item: 0 is the item, 1 its folder, 2 the one above.
    // "notion-updater" becomes "notion", which can then match the app's name.
    const bool isFetchedUpdate = namesFromItem.size() > 2 && namesFromItem[1] == "caches" &&
                                 namesFromItem[2] == "application support" && namesFromItem[0].ends_with(suffix);
    if (isFetchedUpdate) namesFromItem[0].resize(namesFromItem[0].size() - suffix.size());
}

bool isLowerCaseIdentifier(std::string_view text) {
    return std::ranges::all_of(
        text, [](char letter) { return (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9'); });
}

/// Whether the text is the name, or the name followed by `separator` and more.
bool continues(std::string_view text, std::string_view name, char separator) {
    // The size is tested first, as there is no character to read after an equal text.
    // "com.acme.app.plist" continues "com.acme.app", but "com.acme.apple" doesn't.
    return text.starts_with(name) && (text.size() == name.size() || text[name.size()] == separator);
}

bool owns(const RunningAppInfo& app, const std::vector<std::string>& owners,
          const std::vector<std::string>& candidates) {
    auto bundleID = app.bundleID.transform(mac::lowercased);
    if (bundleID && std::ranges::count(owners, *bundleID) > 0) return true;
    return std::ranges::any_of(candidates, [&](const std::string& candidate) {
        // The two tests run in opposite directions. A candidate may be longer than the bundle ID,
        // as "com.acme.app.plist" is, while an app's name may be longer than the candidate:
        // "google" fits "Google Chrome".
        if (bundleID && continues(candidate, *bundleID, '.')) return true;
        return std::ranges::any_of(
            app.names, [&](const std::string& name) { return continues(mac::lowercased(name), candidate, ' '); });
    });
}

} // namespace

bool isGenericFolderName(std::string_view name) { return std::ranges::count(genericFolderNames, name) > 0; }

std::vector<std::string> nameVariants(const std::string& name) {
    constexpr std::string_view group = "group.";
    constexpr std::size_t teamLength = 10;
    if (name.starts_with(group)) return {name.substr(group.size())};
    // Expects a lowered name: "abcde12345.com.acme.app" has its dot at index 10 and gives
    // "com.acme.app".
    bool hasTeam = name.size() > teamLength && name[teamLength] == '.' &&
                   isLowerCaseIdentifier(std::string_view(name).substr(0, teamLength));
    if (hasTeam) return {name.substr(teamLength + 1)};
    return {};
}

std::vector<std::string> candidateNames(const std::string& item) {
    // The item, its folder and the two folders above.
    auto names = pathComponents(standardizedPath(item));
    std::ranges::reverse(names);
    // The minimum keeps a short path from being filled up with empty names.
    names.resize(std::min<std::size_t>(names.size(), 4));
    std::ranges::transform(names, names.begin(), mac::lowercased);
    removeUpdaterSuffix(names);

    std::vector<std::string> near, far;
    for (std::size_t index = 0; index < names.size(); ++index)
        if (!isGenericFolderName(names[index])) (index < 2 ? near : far).push_back(names[index]);
    // The two nearest names win, and the folders above count only when both are generic. For
    // "Group Containers/group.com.acme.app/Library/Caches" the result is "group.com.acme.app",
    // then "com.acme.app".
    if (!near.empty() || far.empty()) return near;

    auto candidates = nameVariants(far.front());
    candidates.insert(candidates.begin(), far.front());
    return candidates;
}

std::optional<RunningAppInfo> runningApp(const DeletionRequest& request, const std::vector<RunningAppInfo>& apps) {
    if (apps.empty()) return std::nullopt;
    auto candidates = candidateNames(request.url);
    auto owners = request.ownerBundleIDs;
    // `owns` lowers the app's side only, so the owners are lowered here, once for all apps.
    std::ranges::transform(owners, owners.begin(), mac::lowercased);
    auto app = std::ranges::find_if(apps, [&](const RunningAppInfo& open) { return owns(open, owners, candidates); });
    if (app == apps.end()) return std::nullopt;
    return *app;
}

} // namespace norvale::RunningAppMatcher
