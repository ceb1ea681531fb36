/*
 * Gets access to one folder from the user and keeps it between runs as a bookmark in the settings.
 * Asking opens the panel, saves a bookmark under settingsKey and starts the access; restoring
 * reads the bookmark, resolves it, starts the access and renews the bookmark if it is stale. Both
 * compare canonical paths, so another folder doesn't count as granted. When no access can be had,
 * the result is an empty FolderAccess.
 */
#include "FolderGrant.h"

#include "CanonicalPath.h"
#include "Log.h"

#include <Files/Mounts.h>
#include <Files/Path.h>
#include <Services/OpenPanel.h>
#include <Services/Settings.h>
#include <Tasks/MainQueue.h>
#include <Text/Localized.h>

#include <cassert>
#include <fmt/format.h>

namespace norvale {

namespace {

// No value means that the choice is accepted. Both paths are made canonical, so a link to the
// expected folder passes.
std::optional<mac::PanelRefusal> refusal(const std::string& chosen, const std::string& expected) {
    assert(mac::MainQueue::isMainThread());
    if (canonicalPath(chosen) == canonicalPath(expected)) return {};
    Log::access.info(fmt::format("Access: wrong folder selected ({}, expected {})", chosen, expected));
    return mac::PanelRefusal{
        .description = mac::localized("Please select the “%@” folder.", mac::lastComponent(expected)),
        .recovery = mac::localized("Norvale only needs this folder; other folders are not used."),
    };
}

} // namespace

FolderGrant FolderGrant::ofVolume(const std::string& path) {
    auto volume = mac::volumeOf(path);
    auto name = volume && volume->name ? *volume->name : mac::lastComponent(path);
    // The UUID comes before the name, so a renamed volume keeps its key. A volume named Backup
    // without a UUID gets "Access.volumeBookmark.name:Backup".
    auto key = canonicalPath(path) == "/" ? "startup"
               : volume && volume->uuid   ? "uuid:" + *volume->uuid
                                          : "name:" + name;
    return {
        .folder = path,
        .settingsKey = "Access.volumeBookmark." + key,
        .label = "Volume " + name,
        .message =
            mac::localized("Norvale needs access to “%@” to scan it. Select “%@” and click Grant Access.", name, name),
    };
}

mac::FolderAccess FolderGrant::restored() const {
    auto access = accessFromBookmark();
    // An empty access is passed on with its bookmark kept, so a later call can try again. Only a
    // bookmark that leads to another folder is removed.
    if (!access || canonicalPath(access.path()) == canonicalPath(folder)) return access;
    removeBookmark();
    Log::access.error(fmt::format("Saved {} bookmark points elsewhere ({}); removed", label, access.path()));
    return {};
}

mac::FolderAccess FolderGrant::accessFromBookmark() const {
    auto bookmark = mac::Settings::standard().data(settingsKey);
    if (!bookmark) return {};
    auto resolved = mac::resolveBookmark(*bookmark);
    if (!resolved) {
        Log::access.error(fmt::format("{} bookmark could not be resolved: {}", label, resolved.error()));
        return {};
    }
    mac::FolderAccess access(resolved->path);
    // A stale bookmark is renewed only once the access has started.
    if (!access)
        Log::access.error(
            fmt::format("{} bookmark resolved but access could not be started: {}", label, resolved->path));
    else if (resolved->isStale)
        renewBookmark(resolved->path);
    return access;
}

void FolderGrant::renewBookmark(const std::string& path) const {
    auto bookmark = mac::makeBookmark(path);
    // The old bookmark stays in the settings, and the access already started goes on.
    if (!bookmark) {
        Log::access.error(fmt::format("Stale {} bookmark could not be renewed: {}", label, bookmark.error()));
        return;
    }
    mac::Settings::standard().setData(settingsKey, *bookmark);
    Log::access.info(label + " bookmark was stale; renewed");
}

mac::FolderAccess FolderGrant::askedInPanel() const {
    assert(mac::MainQueue::isMainThread());
    auto chosen = mac::OpenPanel::shared().choose({
        .folder = folder,
        .message = message,
        .prompt = mac::localized("Grant Access"),
        .choosesFiles = false,
        .choosesFolders = true,
        .refusal = [this](const std::string& path) { return refusal(path, folder); },
    });
    // The chosen folder is compared once more, whatever the panel let through; a wrong one is
    // treated like a cancelled panel.
    if (chosen.empty() || canonicalPath(chosen.front()) != canonicalPath(folder)) {
        Log::access.info(label + " access: panel cancelled");
        return {};
    }
    auto bookmark = mac::makeBookmark(chosen.front());
    // Without a bookmark the grant would end with this run, so it counts as failed and nothing is
    // saved.
    if (!bookmark) {
        Log::access.error(fmt::format("{} bookmark could not be saved: {}", label, bookmark.error()));
        return {};
    }
    mac::Settings::standard().setData(settingsKey, *bookmark);
    Log::access.info(fmt::format("{} access granted: {}", label, chosen.front()));
    return mac::FolderAccess(chosen.front());
}

void FolderGrant::removeBookmark() const { mac::Settings::standard().remove(settingsKey); }

} // namespace norvale
