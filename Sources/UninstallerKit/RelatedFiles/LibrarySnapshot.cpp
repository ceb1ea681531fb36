/*
 * Reads each location once into a listing, so that matching can work mostly from memory. Besides
 * the names it opens the entries whose contents the location's match kinds need, and files what it
 * learns under the entry's name.
 */
#include "LibrarySnapshot.h"

#include "AcceptedIdentifier.h"

#include <Files/Attributes.h>
#include <Files/Listing.h>
#include <Files/Path.h>
#include <Files/PropertyListFile.h>
#include <Services/Bundle.h>

#include <algorithm>

namespace norvale {
namespace {

LocationListing readListing(const RelatedLocation& location, std::vector<std::string> names) {
    std::erase_if(names, [](const std::string& name) { return name.starts_with('.'); });
    // The finder looks for a receipt's companion by binary search, which needs this order.
    std::ranges::sort(names);
    LocationListing listing{.location = location, .entries = std::move(names)};
    for (const std::string& name : listing.entries) {
        const std::string path = mac::joined(location.directory, name);
        const bool isList = name.ends_with(".plist");
        if (isList && location.allows(MatchKind::launchd)) listing.launchd[name] = LaunchdInfo::read(path);
        // An entry without an accepted identifier gets no row, which EntryClaims takes as no claim
        // by plugin.
        if (location.allows(MatchKind::pluginBundle))
            if (auto identifier = acceptedIdentifier(mac::Bundle(path).identifier()))
                listing.bundleIdentifiers[name] = std::move(*identifier);
        if (isList && location.allows(MatchKind::receipt))
            if (auto prefix = mac::readPropertyList(path).text("InstallPrefixPath"))
                listing.installPaths[name] = std::move(*prefix);
    }
    return listing;
}

} // namespace

LibrarySnapshot LibrarySnapshot::read(const std::vector<RelatedLocation>& locations) {
    LibrarySnapshot snapshot;
    for (const RelatedLocation& location : locations) {
        // A location that doesn't exist is passed over in silence; one that exists but gives no
        // names is reported as unreadable.
        if (auto names = mac::namesInFolder(location.directory))
            snapshot.listings.push_back(readListing(location, std::move(*names)));
        else if (mac::fileExists(location.directory))
            snapshot.unreadable.push_back(location.directory);
    }
    return snapshot;
}

} // namespace norvale
