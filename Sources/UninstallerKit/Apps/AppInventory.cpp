/*
 * Searches the roots for app folders and turns those it finds into InstalledApps. One Search goes
 * through all roots: walk lists a folder, and visit reads an app or calls walk for a folder one
 * level further down. Search keeps the found apps, the counts and the paths already seen across
 * the roots, so scan sorts only after the last of them.
 */
#include "AppInventory.h"

#include "AcceptedIdentifier.h"

#include <Files/Attributes.h>
#include <Files/Listing.h>
#include <Files/Path.h>
#include <Services/Bundle.h>
#include <Services/UserRights.h>
#include <Text/Compare.h>

#include <chrono>
#include <unistd.h>
#include <unordered_set>

namespace norvale {
namespace {

bool isHidden(const mac::FolderEntry& entry) {
    return entry.name.starts_with('.') || (entry.status.flags & mac::FileFlags::hidden) != 0;
}

/// "~/Applications" may be a link: what counts is the folder that holds the app.
AppOwnership ownershipOf(const std::string& app) {
    const uid_t user = getuid();
    const auto folder = mac::realPath(mac::parent(app));
    // Removing takes write access to the app and to its folder; a folder whose real path can't be
    // found counts as not writable.
    const bool isFree = user == 0 || (mac::mayWrite(user, app) && folder && mac::mayWrite(user, *folder));
    return isFree ? AppOwnership::user : AppOwnership::needsAdmin;
}

InstalledApp readApp(const std::string& path, const AppInventory::LastUsed& lastUsed) {
    const mac::Bundle bundle(path);
    InstalledApp app{.url = path,
                     .bundleIdentifier = acceptedIdentifier(bundle.identifier()),
                     .name = mac::withoutExtension(mac::lastComponent(path)),
                     .version = bundle.infoText("CFBundleShortVersionString"),
                     .ownership = ownershipOf(path),
                     .lastUsed = lastUsed(path),
                     .executableName = bundle.infoText("CFBundleExecutable")};
    // The short version is preferred; the build version only fills the gap.
    if (!app.version) app.version = bundle.infoText("CFBundleVersion");
    if (mac::fileExists(path + "/Contents/_MASReceipt/receipt")) app.source = AppSource::appStore;
    for (const char* key : {"CFBundleName", "CFBundleDisplayName"})
        if (auto name = bundle.infoText(key)) app.alternateNames.push_back(std::move(*name));
    return app;
}

struct Search {
    const AppInventory::LastUsed& lastUsed;
    AppInventoryResult found;
    std::unordered_set<std::string> seen;

    void walk(const std::string& folder, int levelsLeft, bool isRoot) {
        const auto entries = mac::listFolder(folder);
        // A root that doesn't exist is no problem and goes unmentioned, as do unreadable folders
        // further down.
        if (!entries && isRoot && mac::fileExists(folder)) found.unreadableRoots.push_back(folder);
        if (!entries) return;
        for (const mac::FolderEntry& entry : *entries)
            if (!isHidden(entry)) visit(mac::joined(folder, entry.name), entry.status, levelsLeft);
    }

    void visit(const std::string& path, const mac::FileStatus& status, int levelsLeft) {
        const bool isApp = mac::extension(path) == "app";
        if (status.isLink() && isApp) ++found.skippedSymlinks;
        if (!status.isFolder()) return;
        // With a depth of 2, "/Applications/Tools" is listed with 1 level left: apps in it are
        // found, but its plain folders aren't opened.
        if (!isApp && levelsLeft > 1) walk(path, levelsLeft - 1, false);
        // Roots may overlap; an app reached twice by the same path is read once.
        if (isApp && seen.insert(path).second) found.apps.push_back(readApp(path, lastUsed));
    }
};

} // namespace

std::vector<AppSearchRoot> AppInventory::defaultRoots(const std::string& home) {
    return {{"/Applications", 2}, {mac::joined(home, "Applications"), 3}};
}

AppInventoryResult AppInventory::scan(const LastUsed& lastUsed) const {
    const auto start = std::chrono::steady_clock::now();
    Search search{lastUsed};
    for (const AppSearchRoot& root : roots)
        search.walk(mac::standardized(root.url), root.maxDepth, true);
    mac::sortLikeFinder(search.found.apps, &InstalledApp::name);
    search.found.duration = std::chrono::steady_clock::now() - start;
    // found is a member, so a plain return would copy the whole list.
    return std::move(search.found);
}

} // namespace norvale
