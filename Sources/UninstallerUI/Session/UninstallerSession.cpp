/*
 * Joins the scan, the choices, the two removal flows and the history through callbacks, and
 * decides what may begin. Removing apps or leftovers takes the same path: check that it is
 * allowed, look at the disk, check again, then open the question. The second check is needed
 * because a scan, another removal or the history may have begun during the wait. Closing a result
 * clears the choices and scans anew, so the lists show what is left.
 */
#include "UninstallerSession.h"

#include <Text/Localized.h>
#include <UninstallerKit/Log.h>

#include <fmt/format.h>

namespace norvale {

UninstallerSession::UninstallerSession(AccessStore& access, UninstallHelperProvider* helper) :
    environment{access, helper} {
    scan.onStart = [this] { history.prune(); };
    // A new list may lack apps that were selected or chosen before. Both places must drop them, as
    // each keeps its own record.
    scan.onNewApps = [this] {
        lists.deselectMissingApps();
        appChoices.forgetMissingApps();
    };
    scan.onNewLeftovers = [this] { leftoverChoices.forgetMissing(); };
    // The list was already compared before the question opened, but apps may come or go while it
    // is open, so the flow can ask once more.
    uninstall.isPlanValid = [this] { return isListUnchanged(); };
    leftoverRemoval.checkChoices = [this] -> mac::Task<bool> {
        const auto whereabouts = co_await scan.findWhereabouts();
        co_return deselectInstalledLeftovers(*whereabouts);
    };
    history.onRestored = [this] {
        // An open result looks again when it is closed.
        if (uninstall.stage() == UninstallStage::none && leftoverRemoval.stage() == LeftoverStage::none) scan.start();
    };
}

// What may begin

bool UninstallerSession::isFree() const {
    // Each part must be idle, an open question or result included: a new scan would replace the
    // findings that these were made from.
    return scan.appsReady() && uninstall.stage() == UninstallStage::none &&
           leftoverRemoval.stage() == LeftoverStage::none && !history.isRestoring();
}

/// Without the lists of files that a scan is about to make, the apps would go without theirs. And what the user puts
/// back from the history may use files of these apps.
bool UninstallerSession::mayUninstall() const {
    return isFree() && scan.filesReady() && !isHistoryPresented && !appChoices.apps().empty();
}

/// The question can be seen only where the leftovers are listed.
bool UninstallerSession::mayRemoveLeftovers() const {
    return isFree() && scan.leftoversReady() && !isHistoryPresented && mode == UninstallerMode::leftovers &&
           !leftoverChoices.groups().empty();
}

bool UninstallerSession::mustFinish() const {
    return uninstall.isRunning() || leftoverRemoval.stage() == LeftoverStage::running || history.isRestoring();
}

void UninstallerSession::stopEarly() {
    // An open question is left as it is, since nothing has begun that would need stopping. In any
    // other stage the flow gets the request.
    if (uninstall.stage() != UninstallStage::confirming) uninstall.cancel();
}

// The list of apps

void UninstallerSession::grantHomeAccessAndScan() {
    environment.access.grantHomeAccess();
    // If the access wasn't granted, no scan starts and the present list stays.
    if (environment.access.homeAccess() == HomeAccessState::granted) scan.start();
}

void UninstallerSession::scanAgainWithHome() {
    // Before the first list of apps is there, isFree() is false, as it asks for appsReady() too.
    // The middle test lets the scan begin even then.
    if (scan.lacksHome() && (!scan.appsReady() || isFree())) scan.start();
}

void UninstallerSession::checkAppListFreshness() {
    if (!isFree()) return;
    scan.compareWithDisk([this](const AppScan::Difference& difference) {
        // The answer comes later, so what was free at the call may be busy by now.
        if (difference.isNone() || !isFree()) return;
        Log::uninstaller.info(fmt::format("App list changed outside Norvale (added {}, removed {}); rescanning",
                                          difference.added, difference.removed));
        scan.start();
    });
}

void UninstallerSession::refreshChangedList(const AppScan::Difference& difference) {
    Log::uninstaller.info(fmt::format("Uninstall: app list changed since the scan (added {}, removed {}); rescanning",
                                      difference.added, difference.removed));
    listChangedNotice_ = true;
    attentionNotice = ModuleNoticeText{
        .title = mac::localized("The app list changed"),
        .message = mac::localized(
            "Apps were added or removed since the last scan, so the list was refreshed. Nothing was uninstalled. Check "
            "your selection, then uninstall again.")};
    scan.start();
}

mac::Task<bool> UninstallerSession::isListUnchanged() {
    const auto difference = co_await scan.difference();
    // A cancelled check shows no notice and starts no scan, but it still answers whether the lists
    // were the same.
    if (!difference.isNone() && !mac::isCancelled()) refreshChangedList(difference);
    co_return difference.isNone();
}

// Removing apps

void UninstallerSession::beginUninstall() {
    if (!mayUninstall()) return;
    scan.compareWithDisk([this](const AppScan::Difference& difference) {
        // Checked again, as the choices may have been emptied or the history opened while the disk
        // was compared.
        if (!mayUninstall()) return;
        if (!difference.isNone()) return refreshChangedList(difference);
        // Cleared only once the question really opens, so the notice about a changed list outlasts
        // attempts that stop earlier. The plan is made from the choices as they stand now, not as
        // they were at the call.
        listChangedNotice_ = false;
        uninstall.ask(appChoices.plan());
    });
}

void UninstallerSession::closeUninstallResult() {
    // While the history restores, close() isn't even tried. If it refuses, the choices are kept
    // and no scan starts.
    if (history.isRestoring() || !uninstall.close()) return;
    appChoices.clear();
    scan.start();
}

// Removing leftovers

void UninstallerSession::beginLeftoverRemoval() {
    if (!mayRemoveLeftovers() || isCheckingLeftovers()) return;
    // Set before the task starts, so a second call during the lookup returns at once. It is reset
    // right after the wait, ahead of the tests, so it doesn't stay set when the question isn't
    // opened.
    isCheckingLeftovers_ = true;
    mac::start([this]() -> mac::Task<> {
        const auto whereabouts = co_await scan.findWhereabouts();
        isCheckingLeftovers_ = false;
        // The order matters: deselecting changes the choices and may show a notice, so it happens
        // only if removal is still allowed.
        if (mayRemoveLeftovers() && deselectInstalledLeftovers(*whereabouts)) leftoverRemoval.ask();
    });
}

// Used both before the question opens and by the flow's own check. If two of three chosen groups
// belong to apps that are back, one stays and the answer is true; if all three do, the notice says
// that nothing was removed.
bool UninstallerSession::deselectInstalledLeftovers(const AppWhereabouts& whereabouts) {
    leftoverChoices.deselectInstalled(whereabouts);
    if (!leftoverChoices.groups().empty()) return true;
    attentionNotice = ModuleNoticeText{
        .title = mac::localized("Nothing was removed"),
        .message = mac::localized("%@ Select other leftovers, then try again.", leftoverChoices.notice().value_or(""))};
    return false;
}

void UninstallerSession::closeLeftoverResult() {
    if (history.isRestoring() || !leftoverRemoval.close()) return;
    leftoverChoices.clear();
    scan.start();
}

} // namespace norvale
