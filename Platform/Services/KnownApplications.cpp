/*
 * Searches volumes for apps and keeps their paths under their bundle identifiers, in lower case.
 * The folders to start from go into a list that several workers empty and refill until nothing is
 * left; the apps found are then grouped, sorted and freed of duplicates. Apps without an
 * identifier are dropped. Lookups put the identifier in lower case as well, so its case doesn't
 * matter.
 */
#include "KnownApplications.h"

#include "Bundle.h"
#include "InstalledApplications.h"

#include <Files/Covers.h>
#include <Files/Listing.h>
#include <Files/MountRules.h>
#include <Files/Mounts.h>
#include <Files/Path.h>
#include <Files/PropertyListFile.h>
#include <Files/Trash.h>
#include <Tasks/Cancellation.h>
#include <Tasks/Workers.h>
#include <Text/Compare.h>

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <ranges>
#include <unordered_set>

namespace mac {
namespace {

std::vector<std::string> foldersIn(const std::string& path) {
    auto folders = foldersInFolder(uncovered(path)).value_or(std::vector<std::string>());
    for (std::string& folder : folders)
        folder = joined(path, folder);
    return folders;
}

/// An iPad app lies in the one to open, as it was made for the iPad: "Phone.app/Wrapper/Phone.app/Info.plist".
std::optional<std::string> identifierOf(const std::string& application) {
    if (auto identifier = Bundle(application).identifier()) return identifier;
    return readPropertyList(joined(application, "Info.plist")).text("CFBundleIdentifier");
}

/// Several threads go through the folders together.
class Search {
public:
    // Reading the mount points once, up front, makes the check of each folder a mere lookup.
    explicit Search(std::vector<std::string> folders) : waiting_(std::move(folders)) {
        for (auto& point : mountPoints().value_or(std::vector<std::string>()))
            mountPoints_.insert(std::move(point));
    }

    std::vector<InstalledApplication> run() {
        parallel(4, [this](int) { work(); });
        return std::move(found_);
    }

private:
    void work() {
        std::unique_lock lock(mutex_);
        for (;;) {
            // An empty list isn't the end while somebody is busy, as he may still add folders.
            // With one folder to start from, the first worker takes it and the others sleep; when
            // he has added what lies inside, they wake up and share it.
            changed_.wait(lock, [&] { return !waiting_.empty() || busy_ == 0; });
            // After a cancellation the apps found so far are still returned.
            if (waiting_.empty() || isCancelled()) break;
            auto folder = std::move(waiting_.back());
            waiting_.pop_back();
            ++busy_;
            // The disk is read without the lock, so that the others can take folders meanwhile.
            lock.unlock();
            auto inside = foldersIn(folder);
            // Keeps the search on the same volume. The folders to start from aren't checked, so a
            // volume that is given as one is searched although it is a mount point.
            std::erase_if(inside, [&](const std::string& path) { return isOtherDisk(path); });
            std::optional<InstalledApplication> application;
            // The folders inside an app are searched as well, so an app within another is found,
            // too.
            if (equalIgnoringCase(extension(folder), "app")) application = {folder, identifierOf(uncovered(folder))};
            lock.lock();
            // Has to happen under the same lock as adding the folders below. Otherwise a worker
            // could see an empty list with nobody busy and leave too early.
            --busy_;
            if (application) found_.push_back(std::move(*application));
            std::ranges::move(inside, std::back_inserter(waiting_));
            changed_.notify_all();
        }
        changed_.notify_all();
    }

    bool isOtherDisk(const std::string& path) const {
        return mountPoints_.contains(path) || (isLaunchersMount(path) && !isHomeMount(path));
    }

    // Filled before the workers start and only read by them, so it needs no lock, unlike the list,
    // the results and the count below.
    std::unordered_set<std::string> mountPoints_;
    std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<std::string> waiting_;
    std::vector<InstalledApplication> found_;
    // How many workers are reading a folder right now and may still add to the list.
    int busy_ = 0;
};

} // namespace

KnownApplications KnownApplications::find() {
    std::vector<std::string> folders;
    for (const auto& volume : mountedVolumes()) {
        folders.push_back(volume.path);
        // Nobody may list the folder of all Trashes on a volume, only his own in it.
        folders.push_back(volumeTrash(volume.path));
    }
    return findIn(folders);
}

KnownApplications KnownApplications::findIn(const std::vector<std::string>& folders) {
    // Those elsewhere come last.
    auto rank = [installed = applicationFolders()](const std::string& path) {
        // The place of the app's folder in the list comes first, then the path:
        // "/Applications/Mail.app" gets 0, "/System/Applications/Mail.app" 2 and "/opt/Mail.app"
        // 4, the end of the list. An app in a subfolder of "/Applications" also gets 4.
        return std::pair(std::ranges::find(installed, parent(path)) - installed.begin(), path);
    };
    KnownApplications known;
    for (auto& application : Search(folders).run())
        if (application.bundleIdentifier)
            known.paths_[lowercased(*application.bundleIdentifier)].push_back(std::move(application.path));
    for (auto& [identifier, paths] : known.paths_) {
        std::ranges::sort(paths, {}, rank);
        // An app is found twice when one starting folder lies within another. Sorting has put
        // equal paths side by side, which unique needs.
        paths.erase(std::ranges::unique(paths).begin(), paths.end());
    }
    return known;
}

std::vector<std::string> KnownApplications::paths(std::string_view bundleIdentifier) const {
    auto found = paths_.find(lowercased(bundleIdentifier));
    return found == paths_.end() ? std::vector<std::string>() : found->second;
}

std::vector<std::string> KnownApplications::identifiers() const {
    const auto all = std::views::keys(paths_);
    return {all.begin(), all.end()};
}

} // namespace mac
