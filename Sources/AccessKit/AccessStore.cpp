/*
 * Keeps track of the folders the app may use and whether it has Full Disk Access. Home,
 * Applications and the Claude temp folder each pair an observed state with the folder access that
 * backs it, and volumes sit in a map by canonical path. FolderGrant does the asking and the saving
 * of bookmarks; the methods here put its results into the state. A change to the Home grant is
 * followed by a new Full Disk Access check, because the check may depend on reading Home.
 */
#include "AccessStore.h"

#include "CanonicalPath.h"
#include "FolderGrant.h"
#include "HomeDirectory.h"
#include "Log.h"
#include "PrivacyProtectedFolders.h"

#include <Data/CaseNames.h>
#include <Files/Listing.h>
#include <Files/Path.h>
#include <SafeDelete/UserTempRoots.h>
#include <Services/Bundle.h>
#include <Services/Workspace.h>
#include <Text/Localized.h>

#include <fmt/format.h>
#include <unistd.h>

namespace norvale {

namespace {

constexpr const char* fullDiskAccessPane = "x-apple.systempreferences:com.apple.preference.security?Privacy_AllFiles";

// In the direct edition this first state is also the last: restore, ask and forget stop before
// they change it.
constexpr HomeAccessState firstState(Edition edition) {
    return edition == Edition::appStore ? HomeAccessState::missing : HomeAccessState::notRequired;
}

void logForgotten(const std::string& label) {
    Log::access.info(label + " access forgotten (bookmark removed); takes full effect after relaunch");
}

} // namespace

AccessStore::AccessStore(Edition madeAs) :
    edition(madeAs),
    homeDirectory(HomeDirectory::url()),
    applicationsDirectory("/Applications"),
    claudeTempDirectory(UserTempRoots::roots(getuid()).front()),
    home_{firstState(madeAs), {}},
    applications_{firstState(madeAs), {}},
    claudeTemp_{firstState(madeAs), {}} {}

// The settings key is where a bookmark is saved and looked up again, so a changed key would lose
// the grants of earlier runs. The same holds for the two grants below.
FolderGrant AccessStore::homeGrant() const {
    return {
        homeDirectory, "Access.homeBookmark", "Home",
        mac::localized("Norvale needs access to your Home folder to find caches, logs and other junk. Select “%@” and "
                       "click Grant Access.",
                       mac::lastComponent(homeDirectory))};
}

FolderGrant AccessStore::applicationsGrant() const {
    return {applicationsDirectory, "Access.applicationsBookmark", "Applications",
            mac::localized("Norvale needs access to the Applications folder to move apps you uninstall to the Trash. "
                           "Select “Applications” and click Grant Access.")};
}

FolderGrant AccessStore::claudeTempGrant() const {
    return {claudeTempDirectory, "Access.claudeTempBookmark", "Claude Code temp",
            mac::localized("Claude Code keeps its session files in this folder. Norvale needs access to it to clean up "
                           "sessions you archived in Claude. Click Grant Access without selecting anything.")};
}

void AccessStore::restore() {
    if (needsFolderGrants()) {
        restore(home_, homeGrant());
        restore(applications_, applicationsGrant());
        restore(claudeTemp_, claudeTempGrant());
    }
    // Comes after the restoring, so that the log shows its outcome.
    Log::access.info(fmt::format("Access restored: home={} applications={} claudeTemp={} homePath={}",
                                 mac::caseName(homeAccess()), mac::caseName(applicationsAccess()),
                                 mac::caseName(claudeTempAccess()), homeDirectory));
    refreshFullDiskAccess(true);
}

void AccessStore::restore(Access& access, const FolderGrant& grant) {
    access.folder = grant.restored();
    // Without a restored folder the state stays as the constructor set it, missing.
    if (access.folder) access.state = HomeAccessState::granted;
}

void AccessStore::stopAccessing() {
    // Drops only the running accesses. The bookmarks stay in the settings, so the next run can
    // restore them.
    for (auto* access : {&home_, &applications_, &claudeTemp_})
        access->folder = {};
    volumes_.clear();
}

void AccessStore::grantHomeAccess() {
    if (ask(home_, homeGrant())) refreshFullDiskAccess(true);
}

void AccessStore::grantApplicationsAccess() { ask(applications_, applicationsGrant()); }
void AccessStore::grantClaudeTempAccess() { ask(claudeTemp_, claudeTempGrant()); }

// Answers whether a new grant was made. Access and state change only after the panel has delivered
// a folder, so cancelling keeps an earlier grant as it was.
bool AccessStore::ask(Access& access, const FolderGrant& grant) const {
    if (!needsFolderGrants()) return false;
    auto folder = grant.askedInPanel();
    if (!folder) return false;
    access.folder = std::move(folder);
    access.state = HomeAccessState::granted;
    return true;
}

void AccessStore::forgetHomeAccess() {
    if (forget(home_, homeGrant())) refreshFullDiskAccess(true);
}

void AccessStore::forgetApplicationsAccess() { forget(applications_, applicationsGrant()); }

// Answers whether there was anything to manage: false in the direct edition, otherwise true, even
// if no bookmark was saved.
bool AccessStore::forget(Access& access, const FolderGrant& grant) const {
    if (!needsFolderGrants()) return false;
    access.folder = {};
    grant.removeBookmark();
    access.state = HomeAccessState::missing;
    logForgotten(grant.label);
    return true;
}

bool AccessStore::hasVolumeAccess(const std::string& path) {
    // Volumes already opened in this run are answered from the map, without reading settings or
    // resolving a bookmark.
    if (!needsFolderGrants() || volumes_.contains(canonicalPath(path))) return true;
    auto grant = FolderGrant::ofVolume(path);
    auto folder = grant.restored();
    // A failure isn't remembered, so the next call tries the bookmark again.
    if (!folder) return false;
    volumes_.insert_or_assign(canonicalPath(path), std::move(folder));
    Log::access.info(fmt::format("{} access restored: {}", grant.label, canonicalPath(path)));
    return true;
}

bool AccessStore::grantVolumeAccess(const std::string& path) {
    if (!needsFolderGrants()) return true;
    auto folder = FolderGrant::ofVolume(path).askedInPanel();
    if (!folder) return false;
    // Replaces an access already held for this path; emplace would keep the old one.
    volumes_.insert_or_assign(canonicalPath(path), std::move(folder));
    return true;
}

void AccessStore::forgetVolumeAccess(const std::string& path) {
    if (!needsFolderGrants()) return;
    // Both must go: with the map entry left, hasVolumeAccess would still say yes in this run, and
    // with the bookmark left it would restore the access.
    volumes_.erase(canonicalPath(path));
    auto grant = FolderGrant::ofVolume(path);
    grant.removeBookmark();
    logForgotten(grant.label);
}

// Without the Home grant the probe isn't run and the state becomes unknown, unless Home can be
// listed anyway. The listing is tried only when the grant is missing, so never in the direct
// edition.
void AccessStore::refreshFullDiskAccess(bool alwaysLogs) {
    // A section may have been let into Home by "Choose Folder…".
    const bool isOutside = homeAccess() == HomeAccessState::missing && !mac::namesInFolder(homeDirectory);
    auto [state, detail] = isOutside ? FullDiskAccessProbeResult{FullDiskAccessState::unknown,
                                                                 "home access missing; sandbox blocks the check"}
                                     : FullDiskAccessProbe::probe(homeDirectory);
    // Compares with the old state, so it must come before the assignment below, or a change would
    // go unlogged.
    if (alwaysLogs || state != fullDiskAccess())
        Log::access.info(fmt::format("Full Disk Access: {} ({})", mac::caseName(state), detail));
    fullDiskAccess_ = state;
}

std::set<std::string> AccessStore::protectedPathsToSkip() {
    // Looks again first, so that the list fits the access the app has at this moment and not at
    // launch.
    refreshFullDiskAccess();
    return PrivacyProtectedFolders::pathsToSkip(homeDirectory, fullDiskAccess());
}

// Gives nothing when there is no message for the skipped paths, and otherwise the message. The
// hint about Full Disk Access is added only while that isn't known to be granted, so also in the
// unknown state.
std::optional<std::string> AccessStore::protectedFoldersNotice(const std::vector<std::string>& skippedPaths) const {
    auto message = PrivacyProtectedFolders::notScannedMessage(skippedPaths, homeDirectory);
    if (!message || fullDiskAccess() == FullDiskAccessState::granted) return message;
    return *message + " " + mac::localized("With Full Disk Access Norvale can search them.");
}

void AccessStore::openFullDiskAccessSettings() const {
    mac::Workspace::shared().openURL(fullDiskAccessPane);
    Log::access.info("Opened Full Disk Access settings");
}

void AccessStore::revealAppInFinder() const {
    const auto& app = mac::Bundle::main().path();
    mac::Workspace::shared().reveal({app});
    Log::access.info("Revealed app in Finder: " + app);
}

} // namespace norvale
