/*
 * Runs the whole analysis: apps become profiles, the Library folders are read once, and both the
 * related files and the leftovers are found in that one snapshot. The related files come first, as
 * their paths tell the search for leftovers what is already claimed.
 */
#include "LibraryAnalysis.h"

#include "LeftoverFinder.h"
#include <Services/Bundle.h>

namespace norvale {

LibraryAnalysis LibraryAnalysis::of(const std::vector<InstalledApp>& apps, const AppWhereabouts& whereabouts) {
    std::vector<AppProfile> profiles;
    // Keeps the order of the apps, since the finder tells apps by their place in this list.
    for (const InstalledApp& app : apps)
        profiles.push_back(AppProfile::of(app));
    const auto snapshot = LibrarySnapshot::read(RelatedLocations::all(whereabouts.home));

    LibraryAnalysis analysis{.related = RelatedFileFinder::find(
                                 profiles, snapshot, [&](const std::string& id) { return whereabouts.apps(id); }),
                             .unreadableLocations = snapshot.unreadable};

    std::vector<InstalledIdentity> installed;
    for (const AppProfile& profile : profiles) {
        analysis.identifiers[profile.app.path()] = profile.identifiers;
        installed.push_back({profile.app.name, profile.identifiers});
    }
    std::unordered_set<std::string> claimed;
    for (const auto& [app, items] : analysis.related)
        for (const RelatedItem& item : items)
            claimed.insert(item.path());
    std::vector<std::string> own;
    // Without a bundle identifier of its own, the running program passes an empty list.
    if (auto identifier = mac::Bundle::main().identifier()) own.push_back(std::move(*identifier));

    analysis.leftovers = LeftoverFinder::find(snapshot, claimed, installed, own,
                                              [&](const std::string& id) { return !whereabouts.apps(id).empty(); });
    return analysis;
}

} // namespace norvale
