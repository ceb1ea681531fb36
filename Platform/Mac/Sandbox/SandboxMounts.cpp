#include "SandboxMounts.h"

#include <Files/Covers.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Files/Mounts.h>
#include <Files/OpenedFolder.h>
#include <Files/Path.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <sched.h>
#include <sys/mount.h>
#include <sys/stat.h>

namespace mac::sandbox {
namespace {

constexpr unsigned long alsoInside = MS_BIND | MS_REC;

std::vector<std::string> hiddenFolders() {
    std::vector<std::string> folders{"/private/tmp", "/private/var/db"};
    for (const auto& entry : listFolder("/Users").value_or(std::vector<FolderEntry>()))
        if (entry.status.isFolder()) folders.push_back(joined("/Users", entry.name));
    for (const auto& volume : mountedVolumes())
        if (!volume.isRoot) folders.push_back(volume.path);
    return folders;
}

std::string atSecondPlace(const std::string& path) { return std::string(secondPlace) + path; }
std::string inCovers(const std::string& path) { return std::string(coversFolder) + path; }

/// Puts a locked stand-in into the covers for this folder, and for all that really lies beside it and beside the
/// folders above it. Through these one may pass, knowing the names.
void makeWayTo(const std::string& folder) {
    if (folder == "/") return;
    const auto above = parent(folder);
    makeWayTo(above);
    // Listed at the second place because the usual path may already be covered.
    for (const auto& entry : listFolder(atSecondPlace(above)).value_or(std::vector<FolderEntry>())) {
        const auto standIn = inCovers(joined(above, entry.name));
        (void)(entry.status.isFolder() ? ::mkdir(standIn.c_str(), 0) : ::mknod(standIn.c_str(), S_IFREG, 0));
    }
    ::chmod(inCovers(above).c_str(), 0711);
}

void endUnless(bool isDone, const std::string& what) {
    if (isDone) return;
    std::perror(("sandbox: " + what).c_str());
    std::exit(EXIT_FAILURE);
}

// The kernel ignores "tmpfs" when binding, remounting or changing propagation, so one call serves
// all these kinds.
void mountOrEnd(const std::string& what, const std::string& place, unsigned long flags) {
    endUnless(::mount(what.c_str(), place.c_str(), "tmpfs", flags, nullptr) == 0, place);
}

/// Whoever chooses the startup disk doesn't mean the others.
bool comesOffFor(const std::string& chosen, const std::string& covered) {
    // Choosing "/" uncovers "/Users/ann" but leaves "/Volumes/Backup" hidden.
    return covered == chosen || (isInside(covered, chosen) && !covered.starts_with("/Volumes/"));
}

/// Whether the path leads to the chosen folder already, and lets it be changed.
bool isOpen(const std::string& path, const OpenedFolder& chosen) {
    const auto found = OpenedFolder::open(path);
    const auto status = found ? found->status() : std::unexpected(found.error());
    // Being the same folder isn't enough: one inside "/Applications" is visible but read-only
    // there, so choosing it still needs a mount of its own.
    return status && status->identity == chosen.status()->identity && found->isReadOnly() == chosen.isReadOnly();
}

std::expected<void, int> mountThere(const OpenedFolder& folder, const std::string& path) {
    const auto place = OpenedFolder::open(path);
    if (!place) return std::unexpected(place.error());
    if (::mount(pathTo(folder.descriptor()).c_str(), pathTo(place->descriptor()).c_str(), nullptr, alsoInside,
                nullptr) != 0)
        return std::unexpected(errorCode());
    return {};
}

} // namespace

SandboxMounts::SandboxMounts() : covered_(hiddenFolders()) {
    constexpr unsigned long harmless = MS_NOSUID | MS_NODEV;
    constexpr auto applications = "/Applications";
    endUnless(::unshare(CLONE_NEWNS) == 0, "own mounts");
    // Made private before anything else is mounted, or the covers could spread to the rest of the
    // system.
    mountOrEnd("none", "/", MS_REC | MS_PRIVATE);
    mountOrEnd("/", std::string(secondPlace), alsoInside);
    mountOrEnd("covers", std::string(coversFolder), harmless | MS_NOEXEC);
    for (const auto& folder : covered_) {
        makeWayTo(folder);
        mountOrEnd(inCovers(folder), folder, MS_BIND);
    }
    // Binding ignores the read-only flag, so it takes a second call that remounts.
    mountOrEnd(applications, applications, alsoInside);
    mountOrEnd("none", applications, MS_REMOUNT | MS_BIND | MS_RDONLY | harmless);
    // Added after the loop, which would have hidden it; from here on open() can take this mount
    // off like a cover.
    covered_.emplace_back(applications);
}

std::expected<void, int> SandboxMounts::open(const std::string& folder) {
    if (!folder.starts_with('/')) return std::unexpected(ErrorCode::invalidArgument);
    const auto chosen = OpenedFolder::open(atSecondPlace(folder));
    if (!chosen) return std::unexpected(chosen.error());
    std::erase_if(covered_, [&](const std::string& covered) {
        // A cover that can't be taken off stays in the list. MNT_DETACH works even while it is in
        // use.
        return comesOffFor(folder, covered) && ::umount2(covered.c_str(), MNT_DETACH) == 0;
    });
    if (isOpen(folder, *chosen)) return {};
    makeWayTo(folder);
    return mountThere(*chosen, folder);
}

} // namespace mac::sandbox
