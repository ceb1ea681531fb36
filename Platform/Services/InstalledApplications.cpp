/*
 * Lists the installed apps with their identifiers, going through the folders in a fixed order and
 * through the names in each one sorted.
 */
#include "InstalledApplications.h"

#include "Bundle.h"
#include "Users.h"

#include <Files/Covers.h>
#include <Files/Listing.h>
#include <Files/Path.h>

#include <algorithm>

namespace mac {

namespace {

void addApplications(const std::string& folder, bool looksDeeper, std::vector<InstalledApplication>& found) {
    auto names = namesInFolder(uncovered(folder));
    // A folder that can't be listed adds nothing, and the search goes on with the others.
    if (!names) return;
    std::ranges::sort(*names);
    for (const auto& name : *names) {
        auto path = joined(folder, name);
        // Apps aren't entered. Names without an extension are tried as folders, one level deep:
        // "/Applications/Utilities/Terminal.app" is found, but nothing in a folder inside
        // "Utilities".
        if (extension(name) == "app")
            found.push_back({path, Bundle(uncovered(path)).identifier()});
        else if (looksDeeper && extension(name).empty())
            addApplications(path, false, found);
    }
}

} // namespace

std::vector<std::string> applicationFolders() {
    return {"/Applications", joined(homeFolder(), "Applications"), "/System/Applications",
            "/System/Library/CoreServices"};
}

std::vector<InstalledApplication> installedApplications() {
    std::vector<InstalledApplication> found;
    for (const auto& folder : applicationFolders())
        addApplications(folder, true, found);
    return found;
}

} // namespace mac
