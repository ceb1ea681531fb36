#pragma once

#include <UninstallerKit/AppProfile.h>
#include <UninstallerKit/LibrarySnapshot.h>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace norvale {

/// An app "/Applications/NAME.app" with these identifiers.
inline AppProfile sampleProfile(const std::string& name, std::vector<std::string> identifiers) {
    AppProfile profile{.app = {.url = "/Applications/" + name + ".app", .name = name, .executableName = name},
                       .identifiers = std::move(identifiers),
                       .executableNames = {name}};
    if (!profile.identifiers.empty()) profile.app.bundleIdentifier = profile.identifiers.front();
    if (auto key = AppProfile::nameKey(name)) profile.matchNames.insert(*key);
    return profile;
}

/// What lies in the Library folders of the user "/Users/ann" and of the system.
struct SampleLibrary {
    LibrarySnapshot snapshot;

    /// The listing of a folder such as "/Users/ann/Library/Preferences", with these entries added.
    LocationListing& add(const std::string& folder, const std::vector<std::string>& entries) {
        auto listing = std::ranges::find(snapshot.listings, folder,
                                         [](const LocationListing& known) { return known.location.directory; });
        if (listing == snapshot.listings.end()) {
            const auto locations = RelatedLocations::all("/Users/ann");
            snapshot.listings.push_back(
                {.location = *std::ranges::find(locations, folder, &RelatedLocation::directory)});
            listing = snapshot.listings.end() - 1;
        }
        listing->entries.insert(listing->entries.end(), entries.begin(), entries.end());
        std::ranges::sort(listing->entries);
        return *listing;
    }
};

} // namespace norvale
