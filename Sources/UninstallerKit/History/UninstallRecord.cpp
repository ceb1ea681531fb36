/*
 * Answers what one uninstall can still give back, and reads and writes its record. The record
 * itself is never changed here: removingEntries and limitedTo work on a copy and answer nothing
 * when no entry is left. Before a put back, availability and canBePutBack ask the disk; after it,
 * the methods that take the restored entries pick the Dock tiles, login items and services that
 * may follow. Paths are compared through Originals, which standardizes both sides first.
 */
#include "UninstallRecord.h"

#include <Data/Json.h>
#include <Files/Attributes.h>
#include <Files/Path.h>
#include <SafeDelete/PathCoding.h>
#include <SafeDelete/PathRules.h>
#include <Text/Lists.h>

#include <algorithm>
#include <map>
#include <set>

namespace norvale {
namespace {

/// Where the entries were, for asking whether something is among them.
class Originals {
public:
    enum Kind { all, bundles };

    // With `bundles`, only the apps themselves are kept; with `all`, their files count too.
    Originals(const std::vector<RestoreEntry>& entries, Kind kind) {
        for (const RestoreEntry& entry : entries)
            if (kind == all || entry.isBundle) paths_.push_back(standardizedPath(entry.original));
    }

    bool contain(const std::string& path) const {
        return std::ranges::any_of(
            paths_, [path = standardizedPath(path)](const std::string& other) { return isSamePath(path, other); });
    }
    /// Also what lies inside one of them.
    bool hold(const std::string& path) const {
        // A helper at "/Applications/Example.app/Contents/Helper.app" is held by
        // "/Applications/Example.app", though contain would say no.
        return std::ranges::any_of(
            paths_, [path = standardizedPath(path)](const std::string& other) { return isSameOrInside(path, other); });
    }

private:
    PathList paths_;
};

template <class T>
std::vector<T> orNone(const std::optional<std::vector<T>>& list) {
    return list.value_or(std::vector<T>());
}

/// An empty list is left out of the record.
template <class T, class Test>
void removeIf(std::optional<std::vector<T>>& list, Test test) {
    // A list that was never there stays absent; one that loses its last element becomes absent
    // too, so hasMoreThanEntries doesn't count it.
    if (list) std::erase_if(*list, test);
    if (list && list->empty()) list.reset();
}

} // namespace

std::string UninstallRecord::names() const {
    std::vector<std::string> names;
    std::ranges::transform(apps, std::back_inserter(names), &UninstalledApp::name);
    return mac::joinedTexts(names, ", ");
}

UninstallRecord::Availability UninstallRecord::availability() const {
    auto gone = std::ranges::count_if(entries, &RestoreEntry::hasLeftTrash);
    // Comes first, so a record without entries counts as being in the Trash. With three entries,
    // one missing gives partial and three give gone.
    if (gone == 0) return Availability::inTrash;
    return std::cmp_equal(gone, entries.size()) ? Availability::gone : Availability::partial;
}

bool UninstallRecord::canBePutBack() const {
    // Without a put back that was cut short, a single entry missing from the Trash is enough to
    // refuse.
    if (!isPutBackUnfinished.value_or(false)) return availability() == Availability::inTrash;
    const auto rest = removingEntries(returnedEntries());
    // No rest means that every entry is back already, and only the other steps are waiting.
    // Otherwise the ones not yet back must all be in the Trash.
    return !rest || rest->availability() == Availability::inTrash;
}

std::optional<UninstallRecord> UninstallRecord::removingEntries(const std::vector<RestoreEntry>& removed) const {
    auto rest = *this;
    // Compares whole entries, so one with the same original but another place in the Trash or
    // another birth stays.
    std::erase_if(rest.entries, [&](const RestoreEntry& entry) { return std::ranges::count(removed, entry) > 0; });
    if (rest.entries.empty()) return std::nullopt;
    return rest;
}

std::vector<RestoreEntry> UninstallRecord::returnedEntries() const {
    auto returned = entries;
    // Both signs are needed: an entry that has left the Trash may have been deleted for good, and
    // something at the old place may be newer while the entry still lies in the Trash.
    std::erase_if(returned,
                  [](const RestoreEntry& entry) { return !entry.hasLeftTrash() || !mac::fileStatus(entry.original); });
    return returned;
}

std::optional<UninstallRecord> UninstallRecord::limitedTo(const std::vector<TrashedItem>& moved) const {
    // Keyed by standardized path, while the entries are looked up by `original` as it stands; it
    // has to be in that form already, as fromJson leaves it. Of two items with the same path, the
    // first one counts.
    std::map<std::string, TrashedItem> places;
    for (const TrashedItem& item : moved)
        places.emplace(standardizedPath(item.original), item);
    auto done = *this;
    std::erase_if(done.entries, [&](const RestoreEntry& entry) { return !places.contains(entry.original); });
    if (done.entries.empty()) return std::nullopt;

    std::set<std::string> gone; // apps
    for (RestoreEntry& entry : done.entries) {
        const TrashedItem& item = places.at(entry.original);
        // The plan can't know where an item ends up in the Trash, so place and birth come from the
        // item that was moved.
        entry.trashed = item.trashed;
        entry.birth = item.birth;
        // Adds to what the plan already holds: from 0, items of 100 and 250 bytes give 350.
        done.bytes += item.bytes;
        // One moved file is enough for its owners to count as gone, even if the app itself wasn't
        // reached.
        gone.insert(entry.owners.begin(), entry.owners.end());
    }
    const auto stays = [&](const std::string& path) {
        return std::ranges::none_of(gone, [&](const std::string& app) { return isSameOrInside(path, app); });
    };
    // Apps without a path can't be matched with an owner, so they are kept.
    std::erase_if(done.apps, [&](const UninstalledApp& app) { return !app.path.empty() && stays(app.path); });
    removeIf(done.openAtLogin, stays);
    removeIf(done.dockTiles, [&](const DockTile& tile) { return stays(tile.appPath); });
    return done;
}

std::vector<UninstalledApp> UninstallRecord::finderApps(const std::function<bool(const std::string&)>& exists) const {
    const Originals moved(entries, Originals::bundles);
    std::vector<UninstalledApp> found;
    // An app counts as moved in the Finder when it has a path, no bundle entry covers it, and
    // `exists` no longer finds it.
    for (const UninstalledApp& app : apps)
        if (!app.path.empty() && !moved.contain(app.path) && !exists(app.path)) found.push_back(app);
    return found;
}

std::vector<DockTile> UninstallRecord::dockTilesToRestore(const std::vector<RestoreEntry>& restored) const {
    const Originals back(restored, Originals::bundles);
    auto tiles = orNone(dockTiles);
    std::erase_if(tiles, [&](const DockTile& tile) { return !back.contain(tile.appPath); });
    return tiles;
}

std::vector<std::pair<std::string, std::string>>
UninstallRecord::openAtLoginToRestore(const std::vector<RestoreEntry>& restored) const {
    const Originals back(restored, Originals::bundles), own(entries, Originals::bundles);
    std::vector<std::pair<std::string, std::string>> found;
    for (const std::string& path : orNone(openAtLogin)) {
        // Looks inside the bundles as well, for helpers. An app without an entry of its own, such
        // as one moved in the Finder, is not held back here; for it, the file check below decides.
        bool isStillInTrash = own.hold(path) && !back.hold(path);
        if (isStillInTrash || restored.empty() || !mac::fileExists(path)) continue;
        auto app = std::ranges::find_if(apps, [&](const UninstalledApp& other) {
            return isSamePath(standardizedPath(other.path), standardizedPath(path));
        });
        // A helper inside an app usually matches none of the recorded apps, so its file name
        // serves: "Helper.app" becomes "Helper".
        found.emplace_back(path, app == apps.end() ? mac::withoutExtension(mac::lastComponent(path)) : app->name);
    }
    return found;
}

std::vector<LaunchdService> UninstallRecord::servicesToRestart(const std::vector<RestoreEntry>& restored) const {
    const Originals back(restored, Originals::all);
    auto found = orNone(services);
    std::erase_if(found, [&](const LaunchdService& service) {
        // A service can return in two ways: its own file was restored, or its app was and the
        // source file exists, as with a file inside the bundle that has no entry of its own.
        bool isAppBack = service.appPath && back.contain(*service.appPath) && mac::fileExists(service.source);
        return !isAppBack && !back.contain(service.source);
    });
    return found;
}

std::optional<std::vector<LaunchdService>>
UninstallRecord::recordedServices(const std::vector<ServiceStopOutcome>& outcomes,
                                  const std::vector<RestoreEntry>& entries) {
    using Kind = LaunchdActionResult::Kind;
    const Originals inTrash(entries, Originals::all);
    std::vector<LaunchdService> recorded;
    for (const auto& [service, result, restart] : outcomes) {
        // A service that was never stopped, or that a later restart brought up again, needs no
        // restart after a put back. No restart at all counts as staying stopped, as does a refused
        // or failed one.
        bool staysStopped =
            result.kind == Kind::done && (!restart || restart->kind == Kind::refused || restart->kind == Kind::failed);
        if (!staysStopped || service.ownership.kind != LaunchdOwnership::Kind::plistFile) continue;
        // Either file in the Trash will do; a stopped service with neither there has nothing that
        // a put back could return.
        if (inTrash.contain(service.source) || (service.appPath && inTrash.contain(*service.appPath)))
            recorded.push_back(service);
    }
    if (recorded.empty()) return std::nullopt;
    return recorded;
}

mac::Json UninstallRecord::toJson() const {
    mac::Json json{{"id", mac::toJson(id)},
                   {"date", mac::toJson(date)},
                   {"apps", mac::toJson(apps)},
                   {"bytes", bytes},
                   {"entries", mac::toJson(entries)}};
    mac::putOptional(json, "isLeftovers", isLeftovers);
    mac::putOptional(json, "services", services);
    mac::putOptional(json, "openAtLogin", openAtLogin.transform(pathTexts));
    mac::putOptional(json, "dockTiles", dockTiles);
    mac::putOptional(json, "hadFinderItems", hadFinderItems);
    mac::putOptional(json, "isPutBackUnfinished", isPutBackUnfinished);
    return json;
}

std::expected<UninstallRecord, std::string> UninstallRecord::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(UninstallRecord{
        .id = fields.required<mac::Uuid>("id"),
        .date = fields.required<mac::Date>("date"),
        .apps = fields.required<std::vector<UninstalledApp>>("apps"),
        .bytes = fields.required<std::int64_t>("bytes"),
        .entries = fields.required<std::vector<RestoreEntry>>("entries"),
        .isLeftovers = fields.optional<bool>("isLeftovers"),
        .services = fields.optional<std::vector<LaunchdService>>("services"),
        .openAtLogin = fields.optional<std::vector<std::string>>("openAtLogin").transform(pathsOfTexts),
        .dockTiles = fields.optional<std::vector<DockTile>>("dockTiles"),
        .hadFinderItems = fields.optional<bool>("hadFinderItems"),
        .isPutBackUnfinished = fields.optional<bool>("isPutBackUnfinished"),
    });
}

} // namespace norvale
