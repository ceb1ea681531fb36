/*
 * Moves trashed items back to their original places, all of them checked before the first one
 * moves. putBack returns early with the blocks if there are any; otherwise it restores files first
 * and apps after them, and keeps an app in the Trash if one of its files failed. A newer file in
 * the way can be moved to the Trash first, through replaceNewer. Each item goes through
 * putBackItem, which tries the app's own rights and the helper in an order set by who owns the
 * item. findTrashedApp stands apart and looks for apps without a known place in the Trash.
 */
#include "UninstallRestorer.h"

#include "Log.h"

#include <Data/CaseNames.h>
#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Files/Path.h>
#include <SafeDelete/ProtectedPaths.h>
#include <SafeDelete/SystemItemRoots.h>
#include <SafeDelete/UserTrash.h>
#include <Services/Bundle.h>
#include <Text/Localized.h>

#include <algorithm>
#include <fmt/format.h>
#include <unistd.h>

namespace norvale {
namespace {

UserTrash trashIn(const std::string& home) { return {mac::joined(standardizedPath(home), ".Trash"), {}}; }

/// The folders of apps, also by where they really are.
ApplicationRoots::Roots withLinks(ApplicationRoots::Roots roots) {
    // The count is taken once, so the real paths added at the end aren't resolved in their turn.
    for (std::size_t i = 0, count = roots.size(); i < count; ++i)
        if (auto real = mac::realPath(roots[i].url)) roots.push_back({*real, roots[i].maxDepth});
    return roots;
}

RestoreBlock::Kind blockFor(PutBackProblem problem) {
    switch (problem) {
    case PutBackProblem::notInTrash: return RestoreBlock::notInTrash;
    case PutBackProblem::destinationExists: return RestoreBlock::destinationExists;
    case PutBackProblem::folderMissing: return RestoreBlock::folderMissing;
    case PutBackProblem::folderClosed: return RestoreBlock::folderClosed;
    case PutBackProblem::notAllowed: break;
    }
    return RestoreBlock::notAllowed;
}

mac::Task<std::optional<std::string>> askHelper(std::shared_ptr<UninstallHelperOperations> helper, PutBackItem item) {
    std::vector<PutBackItem> items{std::move(item)};
    auto errors = co_await helper->putBack(std::move(items));
    // An empty answer counts as a failure; without this line, front() would be called on an empty
    // list. An empty optional in the answer means success.
    if (errors.empty()) co_return "no reply";
    co_return errors.front();
}

} // namespace

mac::Task<RestoreReport> UninstallRestorer::putBack(std::vector<RestoreEntry> entries,
                                                    std::optional<mac::Date> uninstalled) const {
    // Nothing has been moved yet at this point, so a caller that gets blocks finds the disk as it
    // was.
    RestoreReport report{.blocked = co_await mac::onWorker([&] { return blocks(entries, uninstalled); })};
    if (!report.blocked.empty()) co_return report;
    auto add = [&](const RestoreEntry& entry, std::optional<std::string> message) {
        if (message)
            report.failed.push_back({entry, std::move(*message)});
        else
            report.restored.push_back(entry);
    };
    for (const RestoreEntry& entry : entries) {
        if (entry.isBundle) continue;
        // Asked again right before the move, since the place may have changed since the check or
        // through an earlier item.
        const bool needsRoom = isReplaceable(entry, uninstalled);
        add(entry, co_await (needsRoom ? replaceNewer(entry, report.replaced) : putBackItem(entry)));
    }

    std::vector<std::string> incomplete; // apps of which a file stays in the Trash
    for (const RestoreFailure& failure : report.failed)
        incomplete.insert(incomplete.end(), failure.entry.owners.begin(), failure.entry.owners.end());
    for (const RestoreEntry& entry : entries) {
        if (!entry.isBundle) continue;
        // One shared owner is enough: if a failed file lists A.app and B.app, a bundle that lists
        // either stays in the Trash.
        if (std::ranges::find_first_of(entry.owners, incomplete) != entry.owners.end())
            ++report.bundlesKept;
        else
            add(entry, co_await putBackItem(entry));
    }
    Log::uninstaller.info(fmt::format("Put back: restored={}/{} failed={} bundlesKept={} replaced={}",
                                      report.restored.size(), entries.size(), report.failed.size(), report.bundlesKept,
                                      report.replaced));
    co_return report;
}

std::vector<RestoreBlock> UninstallRestorer::blocks(const std::vector<RestoreEntry>& entries,
                                                    std::optional<mac::Date> uninstalled) const {
    std::vector<RestoreBlock> blocks;
    for (const RestoreEntry& entry : entries) {
        auto problem = entry.hasLeftTrash() ? PutBackProblem::notInTrash
                                            : PutBack::problem(wayBack(entry), trashIn(home), ruleFor(entry));
        // Something at the old place is no obstacle if replaceNewer may move it away.
        if (!problem || (problem == PutBackProblem::destinationExists && isReplaceable(entry, uninstalled))) continue;
        blocks.push_back({blockFor(*problem), mac::lastComponent(entry.original)});
    }
    return blocks;
}

bool UninstallRestorer::isAllowedDestination(const std::string& path, bool isBundle) const {
    // The real paths of the roots are needed because wayBack may answer with a resolved path,
    // which wouldn't lie under the root as written.
    if (isBundle)
        return mac::extension(path) == "app" && ApplicationRoots::isRemovableApp(path, withLinks(applicationRoots));
    // Anything inside "/Library" is decided by the system roots alone and never reaches the
    // general check below.
    if (SystemItemRoots::isDirectChild(path, systemItemRoots) || isStrictlyInside(standardizedPath(path), "/Library"))
        return SystemItemRoots::isRemovable(path, systemItemRoots);
    return !ProtectedPaths::isProtected(path, home, {});
}

PutBack::DestinationRule UninstallRestorer::ruleFor(const RestoreEntry& entry) const {
    // Copies isBundle but keeps `this`, so the rule must not outlive the restorer.
    return [this, isBundle = entry.isBundle](const std::string& path) { return isAllowedDestination(path, isBundle); };
}

/// A folder may be a link, "~/Library/Caches" for one. An uninstall goes through it, and so does the way back, if both
/// places are allowed.
PutBackItem UninstallRestorer::wayBack(const RestoreEntry& entry) const {
    const auto path = standardizedPath(entry.original), folder = mac::parent(path);
    const auto status = mac::fileStatus(folder);
    const auto real = mac::realPath(folder);
    // Only a link as the direct parent is followed. If "~/Library/Caches" leads to
    // "/Volumes/Data/Caches", then "~/Library/Caches/a" becomes "/Volumes/Data/Caches/a". Here the
    // written path is checked; blocks and moveBack pass ruleFor along for the resolved one.
    const bool isLinked = status && status->isLink() && real && isAllowedDestination(path, entry.isBundle);
    return {isLinked ? mac::joined(*real, mac::lastComponent(path)) : path, entry.trashed};
}

bool UninstallRestorer::isReplaceable(const RestoreEntry& entry, std::optional<mac::Date> uninstalled) const {
    // Without the date of the uninstall, nothing can be shown to be newer, so nothing is replaced.
    // Apps and direct children of the system roots never are.
    if (entry.isBundle || !uninstalled || SystemItemRoots::isDirectChild(entry.original, systemItemRoots)) return false;
    auto status = mac::fileStatus(standardizedPath(entry.original));
    // With an uninstall at 10:00 and `asked` at 12:00, a file created at 11:00 may be replaced,
    // but not one from 10:00 sharp or from 12:01.
    return status && status->created > *uninstalled && status->created <= asked;
}

mac::Task<std::optional<std::string>> UninstallRestorer::replaceNewer(RestoreEntry entry, std::size_t& replaced) const {
    const auto newer = co_await mac::onWorker([&] { return moveExistingToTrash(entry.original); });
    // The newer file is still in place, so the old one can't return and stays in the Trash.
    if (!newer) co_return newer.error();
    auto message = co_await putBackItem(entry);
    // From here on the entry describes the newer file, so moveBack takes that one out of the Trash
    // to the same original place. The entry is a copy, and the caller's keeps its own place.
    entry.trashed = *newer;
    // Only a failed put back brings the newer file back. If that fails too, it stays in the Trash
    // and is counted as replaced.
    const bool isBack = message && co_await mac::onWorker([&] { return moveBack(entry).has_value(); });
    if (!isBack) ++replaced;
    co_return message;
}

std::expected<std::string, std::string> UninstallRestorer::moveExistingToTrash(const std::string& path) const {
    auto original = standardizedPath(path);
    auto moved = trashIn(home).moveIn(original);
    if (!moved) {
        auto text = mac::errorText(moved.error());
        Log::uninstaller.error(fmt::format("Put back: couldn't move {} to the Trash ({})", original, text));
        return std::unexpected(text);
    }
    note(fmt::format("REPLACED-TO {} FROM {} (created after the uninstall)", *moved, original));
    Log::uninstaller.info(fmt::format("Put back: moved {} to the Trash (created after the uninstall)", original));
    return *moved;
}

std::expected<void, int> UninstallRestorer::moveBack(const RestoreEntry& entry) const {
    auto moved = PutBack::move(wayBack(entry), trashIn(home), ruleFor(entry));
    if (moved)
        note(fmt::format("PUT-BACK {} FROM {}", standardizedPath(entry.original), standardizedPath(entry.trashed)));
    return moved;
}

mac::Task<std::optional<std::string>> UninstallRestorer::putBackItem(RestoreEntry entry) const {
    const PutBackItem item = wayBack(entry);
    const auto moveItself = [&] { return moveBack(entry); };

    // Whose it is says who tries first: the app, or the helper. The other one tries when that one can't.
    auto status = mac::fileStatus(standardizedPath(item.trashed));
    std::optional<std::string> message;
    // The item may have gone since blocks looked, as earlier items take time.
    if (entry.hasLeftTrash()) {
        message = mac::errorText(mac::ErrorCode::noSuchFile);
    } else if (status && status->owner == ::getuid()) {
        auto moved = co_await mac::onWorker(moveItself);
        // Only missing rights are worth a try by the helper; any other error is reported as it is.
        bool lacksRight =
            !moved && (moved.error() == mac::ErrorCode::notPermitted || moved.error() == mac::ErrorCode::accessDenied);
        if (!moved) message = mac::errorText(moved.error());
        // No error from the helper clears the message. If it fails as well, the error of the app's
        // own attempt is kept.
        if (lacksRight && helper && !co_await askHelper(helper, item)) message.reset();
    } else {
        // Also the way for an item whose status can't be read. This text remains if there is no
        // helper and the app's own attempt fails.
        message = mac::localized("Norvale's helper is needed to put this item back.");
        if (helper) message = co_await askHelper(helper, item);
        if (message) {
            auto moved = co_await mac::onWorker(moveItself);
            if (moved)
                message.reset();
            else if (message == mac::caseName(PutBackProblem::notAllowed))
                message = mac::errorText(moved.error());
        }
    }
    if (message)
        Log::uninstaller.error(fmt::format("Put back failed: {} ({})", standardizedPath(entry.original), *message));
    co_return message;
}

std::optional<std::string> UninstallRestorer::findTrashedApp(const UninstalledApp& app, const std::string& home) {
    auto trash = trashIn(home).directory;
    auto baseName = mac::withoutExtension(mac::lastComponent(app.path));
    auto isThisApp = [&](const std::string& name) {
        if (mac::extension(name) != "app") return false;
        // A known identifier decides alone, whatever the bundle is called in the Trash.
        if (app.bundleIdentifier) return mac::Bundle(mac::joined(trash, name)).identifier() == app.bundleIdentifier;
        // The Trash may add to a name that is already taken, so "Example 2.app" passes for
        // "Example.app".
        return mac::withoutExtension(name).starts_with(baseName);
    };
    std::optional<mac::FolderEntry> newest;
    // Of several matches, the one added last wins; a Trash that can't be listed gives no match.
    for (const mac::FolderEntry& entry : mac::listFolder(trash).value_or(std::vector<mac::FolderEntry>()))
        if (isThisApp(entry.name) && (!newest || entry.status.added > newest->status.added)) newest = entry;
    if (!newest) return std::nullopt;
    return mac::joined(trash, newest->name);
}

} // namespace norvale
