/*
 * Turns the folders of one rule into items with sizes. The constructor settles whether access
 * suffices, and run goes on only if it does: either to the archived sessions of Claude or to
 * scanFolders. There measure walks each root, and add picks by the rule's mode how the walk
 * becomes items. Everything gathers in group_, across all roots, and is sorted by freed bytes at
 * the end. Exclusions and the claims of other rules are asked before a folder is walked or during
 * the walk, not afterwards.
 */
#include "GroupScan.h"

#include "BrokenPlists.h"
#include "ClaudeSessions.h"
#include "Log.h"
#include "OlderVersions.h"

#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Files/Path.h>
#include <SafeDelete/HomePaths.h>
#include <SafeDelete/PathRules.h>
#include <Text/Lists.h>

#include <fmt/format.h>

#include <algorithm>

namespace norvale {
namespace {

using Mode = CleanupRule::ItemMode;
using Status = GroupStatus::Kind;

// Takes the path for a folder; the overload for a walk's entries sets the real kind. Where the
// walk gives no freed space, all allocated bytes count as the item's own. freedBytes is derived
// from freedSpace, so it must be set after it.
CleanupItem makeItem(const std::string& path, const SizeTotals& totals, const std::optional<FreedSpace>& freedSpace,
                     const std::string& root) {
    CleanupItem item{.path = path,
                     .name = mac::lastComponent(path),
                     .isDirectory = true,
                     .totals = totals,
                     .root = root,
                     .freedSpace = freedSpace.value_or(FreedSpace{.privateBytes = totals.allocatedBytes})};
    item.freedBytes = item.freedSpace.bytes();
    return item;
}

CleanupItem makeItem(const ScanItem& entry, const ScanReport& walk) {
    CleanupItem item = makeItem(entry.url, entry.totals, entry.freedSpace, walk.root);
    item.isDirectory = entry.isDirectory;
    item.fileID = entry.fileID;
    return item;
}

/// Whether it holds data that the walk has counted under another name: it is freed only if both go.
bool sharesData(const ScanItem& entry) {
    return entry.freedSpace &&
           std::ranges::any_of(entry.freedSpace->shared, [](const auto& shared) { return shared.second.bytes > 0; });
}

/// The walk resolved the links on the way to its root. Exclusions, owners and the claims of other rules know only the
/// path as the rule names it.
void nameAfterRoot(ScanReport& walk, const std::string& root) {
    // If "~/.cache" is a link to "~/Library/Caches", the entry "~/Library/Caches/a" becomes
    // "~/.cache/a". Only the last component is kept, so this holds for entries that lie directly
    // in the root.
    walk.root = root;
    for (ScanItem& entry : walk.items)
        entry.url = mac::joined(root, mac::lastComponent(entry.url));
}

} // namespace

GroupScan::GroupScan(const CleanupEngine& engine, const AccessSnapshot& access, const CleanupRule& rule,
                     Claims& claims) :
    engine_(engine), rule_(rule), claims_(claims), group_{.rule = rule} {
    if (const auto status = engine.precheck(rule, access)) group_.status = *status;
    // In other modes the patterns stay empty, and the walk skips nothing for want of Full Disk
    // Access.
    if (rule.items == Mode::children || rule.items == Mode::brokenPlists)
        skippedNames_ = engine.skippedNames(rule, access);
}

std::optional<CleanupGroup> GroupScan::run(const std::vector<ResolvedRoot>& roots) {
    // Without access the group goes back with its status and no items.
    if (group_.status.kind != Status::scanned) return std::move(group_);
    auto group = rule_.items == Mode::claudeArchivedSessions ? scanClaudeSessions(roots) : scanFolders(roots);
    // The largest gain comes first. Items that free the same keep the order in which they were
    // found.
    if (group) std::ranges::stable_sort(group->items, std::greater(), &CleanupItem::freedBytes);
    return group;
}

std::optional<CleanupGroup> GroupScan::scanFolders(const std::vector<ResolvedRoot>& roots) {
    bool hasRoot = false;
    std::optional<int> failure;
    for (const ResolvedRoot& root : roots) {
        if (!mac::fileExists(root.path)) continue;
        // Set before the checks for links and claims: a rule whose only root is passed over there
        // counts as scanned without items, not as notFound.
        hasRoot = true;
        if (rule_.items == Mode::root && (isLinkedRoot(root.path) || isTaken(root.path))) continue;
        const auto walk = measure(root.path);
        // Cancelling gives up the whole group, while any other error only costs this root.
        if (!walk && walk.error().isCancelled()) return std::nullopt;
        if (walk)
            add(*walk);
        else
            failure = walk.error().code;
    }
    if (!hasRoot) group_.status = {Status::notFound};
    // An error shows in the status only if no root gave an item: with one root unreadable and
    // items from another, the group stays scanned. Of several errors the last one is kept.
    if (failure && group_.items.empty()) group_.status = {Status::unreadable, *failure};
    return std::move(group_);
}

/// What the rule doesn't list isn't walked either: it may be most of the folder.
std::expected<ScanReport, FileScanError> GroupScan::measure(const std::string& root) const {
    ScanOptions options{.skippedRootNames = skippedNames_, .measuresFreedSpace = true};
    // In root mode the folder is measured as a whole, so no entry may be left out, and scanFolders
    // has already asked isTaken for the root. In the other modes each entry is asked for by its
    // path under the root as the rule names it.
    if (rule_.items != Mode::root)
        options.isLeftOut = [&](const std::string& name) {
            return matchesAny(rule_.exclude, name) || isTaken(mac::joined(root, name));
        };
    auto walk = FileScanner{options}.scan(root);
    if (walk) nameAfterRoot(*walk, root);
    return walk;
}

bool GroupScan::isTaken(const std::string& path) const {
    // The exclusions are a plain lookup and come first; the claims may have to ask the disk.
    return engine_.isExcluded(path) || claims_.isOfAnotherRule(path, rule_.id);
}

void GroupScan::add(const ScanReport& walk) {
    Items items;
    switch (rule_.items) {
    case Mode::root: items = rootItem(walk); break;
    case Mode::olderVersions: items = olderVersionItems(walk); break;
    case Mode::brokenPlists: items = brokenPlistItems(walk); break;
    // Children and any mode not named above list the entries of the folder.
    default: items = childItems(walk);
    }
    group_.items.insert(group_.items.end(), std::move_iterator(items.begin()), std::move_iterator(items.end()));
    group_.issueCount += walk.issueCount;
    // For preferences the walk's own count would include skipped entries that aren't preference
    // files, so they are counted by name instead.
    if (rule_.items == Mode::brokenPlists)
        group_.skippedAppleSettings += appleSettingsCount(walk.root);
    else
        group_.skippedForFullDisk += walk.skippedRootEntries;
}

// A root whose status can't be read doesn't count as a link; the walk that follows then meets the
// problem itself.
bool GroupScan::isLinkedRoot(const std::string& root) const {
    const auto status = mac::fileStatus(root);
    if (!status || !status->isLink()) return false;
    Log::cleanup.info("Cleaner: " + rule_.id + " root " + displayPath(root, engine_.home()) +
                      " is a symbolic link; not listed");
    return true;
}

// An empty folder gives no item. The name is the whole path for showing, as a last component such
// as "Caches" wouldn't tell which folder is meant. isRootItem makes the later request empty the
// folder and keep it.
GroupScan::Items GroupScan::rootItem(const ScanReport& walk) const {
    if (walk.totals.allocatedBytes <= 0) return {};
    CleanupItem item = makeItem(walk.root, walk.totals, walk.freedSpace, walk.root);
    item.name = displayPath(walk.root, engine_.home());
    item.isRootItem = true;
    return {std::move(item)};
}

GroupScan::Items GroupScan::childItems(const ScanReport& walk) const {
    Items items;
    items.reserve(walk.items.size());
    // An entry can have 0 allocated bytes because its data was counted under another name. It is
    // still listed, since that data is only freed when both are removed.
    for (const ScanItem& entry : walk.items)
        if (entry.totals.allocatedBytes > 0 || sharesData(entry)) items.push_back(makeItem(entry, walk));
    return items;
}

GroupScan::Items GroupScan::brokenPlistItems(const ScanReport& walk) const {
    Items items;
    std::vector<std::string> unreadable;
    int checkedCount = 0;
    // Only a file found broken becomes an item. Broken and valid files count as checked; one that
    // can't be read is just named in the log, so a failed read doesn't offer a file for removal.
    for (const ScanItem& entry : walk.items) {
        if (entry.isDirectory) continue;
        const auto state = BrokenPlists::check(entry.url);
        if (state.kind == BrokenPlists::State::Kind::unreadable)
            unreadable.push_back(fmt::format("{} ({})", mac::lastComponent(entry.url), state.code));
        if (state.kind == BrokenPlists::State::Kind::broken) items.push_back(makeItem(entry, walk));
        checkedCount +=
            state.kind == BrokenPlists::State::Kind::broken || state.kind == BrokenPlists::State::Kind::valid;
    }
    std::string line = fmt::format("Broken preferences: {} checked={} broken={} appleSkipped={} unreadable={}",
                                   displayPath(walk.root, engine_.home()), checkedCount, items.size(),
                                   walk.skippedRootEntries, unreadable.size());
    // Cut only after the line has taken the full count: with eight unreadable files the log says 8
    // and names five.
    if (unreadable.size() > 5) unreadable.resize(5);
    if (!unreadable.empty()) line += " [" + mac::joinedTexts(unreadable, ", ") + "]";
    Log::cleanup.info(line);
    return items;
}

std::int64_t GroupScan::appleSettingsCount(const std::string& root) const {
    if (skippedNames_.empty()) return 0;
    // The folder is listed again, as the walk tells only how many entries it skipped, not their
    // names. If it can't be listed, the count is 0.
    const auto names = mac::namesInFolder(root).value_or(std::vector<std::string>());
    return std::ranges::count_if(
        names, [&](const std::string& name) { return name.ends_with(".plist") && matchesAny(skippedNames_, name); });
}

GroupScan::Items GroupScan::olderVersionItems(const ScanReport& walk) const {
    const auto keepTargets = OlderVersions::keepLinkTargets(rule_, engine_.home());
    // Without the targets of the keep links nobody can tell which older version is still in use,
    // so none is listed.
    if (!keepTargets) return {};

    Items items = childItems(walk);
    // Versions are compared within this one root, and only among entries that childItems kept: an
    // empty or excluded one doesn't count as a version.
    std::vector<std::string> names;
    for (const CleanupItem& item : items)
        names.push_back(item.name);
    const auto older = OlderVersions::olderVersionNames(names);

    std::erase_if(items, [&](const CleanupItem& item) {
        // What isn't an older version goes first, so the log speaks only of older ones that a link
        // saved.
        if (!older.contains(item.name)) return true;
        const bool isKept = OlderVersions::isKept(item.path, *keepTargets);
        if (isKept)
            Log::cleanup.info("Older versions: " + rule_.id + " keeps " + item.name + ", a keep link points to it");
        return isKept;
    });
    return items;
}

std::optional<CleanupGroup> GroupScan::scanClaudeSessions(const std::vector<ResolvedRoot>& roots) {
    // Stays so unless a root exists; a root without archived sessions gives a scanned group with
    // no items.
    group_.status = {Status::notFound};
    for (const ResolvedRoot& root : roots) {
        if (!mac::fileExists(root.path)) continue;
        group_.status = {Status::scanned};
        const auto names = mac::foldersInFolder(root.path).value_or(std::vector<std::string>());
        // The records are read anew for each root, with the time of that moment, so a session that
        // became active meanwhile is noticed.
        const auto archived = ClaudeSessions::archivedFolders(engine_.home(), {names.begin(), names.end()}, mac::now());
        for (const auto& [name, title] : archived) {
            const std::string folder = mac::joined(root.path, name);
            if (claims_.isOfAnotherRule(folder, rule_.id)) continue;
            const auto walk = FileScanner{{.measuresFreedSpace = true}}.scan(folder);
            if (!walk && walk.error().isCancelled()) return std::nullopt;
            // One folder that fails is logged and passed over; the others are still listed.
            if (!walk) {
                Log::cleanup.error("Claude sessions: " + name +
                                   " could not be scanned: " + mac::errorText(walk.error().code));
                continue;
            }
            if (walk->totals.allocatedBytes < 1) continue;
            group_.items.push_back(makeItem(folder, walk->totals, walk->freedSpace, root.path));
            // Twelve digits would tell the user nothing, so the session's title is shown. The path
            // still names the folder, and that is what removal goes by.
            group_.items.back().name = title;
        }
    }
    return std::move(group_);
}

} // namespace norvale
