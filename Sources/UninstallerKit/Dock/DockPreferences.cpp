/*
 * Reads and rewrites the list of apps in the Dock's settings. Tiles are removed by GUID but
 * restored by path, because entryFor writes entries without a GUID. Each change reads the whole
 * list, edits that copy and saves it. The running Dock takes it up only through restartDock, so
 * the order is change, restart, then read again.
 */
#include "DockPreferences.h"

#include <Data/FileURL.h>
#include <Data/PropertyList.h>
#include <Files/Path.h>
#include <SafeDelete/PathRules.h>
#include <Services/Settings.h>

#include <algorithm>
#include <fmt/format.h>

namespace norvale {
namespace {

using mac::PropertyList;

constexpr std::string_view listKey = "persistent-apps";
constexpr std::string_view agent = "com.apple.Dock.agent";
constexpr int fileURLKind = 15; // "_CFURLStringType": the text is a URL

mac::Settings dockSettings() { return mac::Settings::of("com.apple.dock"); }

/// Nothing unless it is a list of dictionaries.
std::optional<PropertyList::Array> entriesIn(const mac::Settings& settings) {
    auto value = settings.value(listKey);
    auto entries = value ? value->array() : nullptr;
    // One entry of another kind makes the whole list unreadable, so removeTiles and restoreTiles
    // leave it alone instead of writing back what they only partly understand. An empty list
    // passes.
    if (!entries || !std::ranges::all_of(*entries, [](const PropertyList& entry) { return entry.dictionary(); }))
        return std::nullopt;
    return std::move(*entries);
}

std::optional<std::int64_t> guidOf(const PropertyList& entry) {
    auto guid = entry.find("GUID");
    return guid ? guid->integer() : std::nullopt;
}

std::optional<std::string> pathOf(const PropertyList& entry) {
    auto tile = entry.find("tile-data");
    auto file = tile ? tile->find("file-data") : nullptr;
    auto url = file ? file->text("_CFURLString") : std::nullopt;
    // The text may be a URL or a plain path; both end as a standardized path.
    if (url && url->starts_with("file://")) url = mac::pathFromURL(*url);
    if (!url) return std::nullopt;
    return standardizedPath(*url);
}

bool isAmong(const std::string& path, const std::vector<std::string>& paths) {
    return std::ranges::any_of(paths,
                               [&](const std::string& other) { return isSamePath(path, standardizedPath(other)); });
}

std::vector<DockTile> tilesIn(const mac::Settings& settings, const std::vector<std::string>& apps) {
    std::vector<DockTile> tiles;
    auto entries = entriesIn(settings).value_or(PropertyList::Array());
    for (std::size_t i = 0; i < entries.size(); ++i) {
        auto guid = guidOf(entries[i]);
        auto path = pathOf(entries[i]);
        if (!guid || !path || !isAmong(*path, apps)) continue;
        // tile-data is there, or pathOf would have found no path.
        auto label = entries[i].find("tile-data")->text("file-label");
        // The index counts the entries passed over, too: the third in the Dock gets 2 even if it
        // is the only one found.
        tiles.push_back({*guid, static_cast<std::int64_t>(i), *path,
                         label.value_or(mac::withoutExtension(mac::lastComponent(*path)))});
    }
    return tiles;
}

PropertyList entryFor(const std::string& app) {
    PropertyList::Dictionary file{{"_CFURLString", mac::fileURL(app, true)}, {"_CFURLStringType", fileURLKind}};
    return PropertyList::Dictionary{{"tile-type", "file-tile"},
                                    {"tile-data", PropertyList::Dictionary{{"file-data", std::move(file)}}}};
}

} // namespace

std::vector<DockTile> DockPreferences::tiles(const std::vector<std::string>& apps) {
    return tilesIn(dockSettings(), apps);
}

std::vector<DockTile> DockPreferences::readTiles(const std::string& home, const std::vector<std::string>& apps) {
    return tilesIn(mac::Settings(mac::joined(home, "Library/Preferences/com.apple.dock.plist")), apps);
}

std::vector<DockTile> DockPreferences::tilesStillInDock(const std::vector<DockTile>& tiles) {
    auto entries = entriesIn(dockSettings()).value_or(PropertyList::Array());
    auto remaining = tiles;
    std::erase_if(remaining, [&](const DockTile& tile) {
        // An entry without a GUID equals no tile's number.
        return std::ranges::none_of(entries, [&](const PropertyList& entry) { return guidOf(entry) == tile.guid; });
    });
    return remaining;
}

std::set<std::string> DockPreferences::appPathsInDock() {
    std::set<std::string> paths;
    for (const PropertyList& entry : entriesIn(dockSettings()).value_or(PropertyList::Array()))
        if (auto path = pathOf(entry)) paths.insert(*path);
    return paths;
}

bool DockPreferences::removeTiles(const std::vector<DockTile>& tiles) {
    auto entries = entriesIn(dockSettings());
    if (!entries) return false;
    std::erase_if(*entries, [&](const PropertyList& entry) {
        return std::ranges::any_of(tiles, [&](const DockTile& tile) { return guidOf(entry) == tile.guid; });
    });
    return dockSettings().setValue(listKey, std::move(*entries));
}

bool DockPreferences::restoreTiles(const std::vector<DockTile>& tiles) {
    auto entries = entriesIn(dockSettings());
    if (!entries) return false;
    auto ordered = tiles;
    // Restoring B at 1 and C at 2 into A, D gives A, B, D and then A, B, C, D. With C first it
    // would end as A, B, D, C.
    std::ranges::stable_sort(ordered, {}, &DockTile::index); // so each finds those before it in place
    for (const DockTile& tile : ordered) {
        auto isThere = [&](const PropertyList& entry) {
            auto path = pathOf(entry);
            return path && isSamePath(*path, tile.appPath);
        };
        // This also sees entries added earlier in the loop, so two tiles with the same path add
        // one entry.
        if (std::ranges::any_of(*entries, isThere)) continue;
        auto last = static_cast<std::int64_t>(entries->size());
        // The list may have shrunk since: index 9 in a list of 4 becomes 4, its end. Inserting
        // beyond that would be undefined.
        entries->insert(entries->begin() + std::clamp<std::int64_t>(tile.index, 0, last), entryFor(tile.appPath));
    }
    return dockSettings().setValue(listKey, std::move(*entries));
}

bool DockPreferences::restartDock() {
    // For user 501 the target is "gui/501/com.apple.Dock.agent". -k ends the running Dock first;
    // without it, a Dock that runs would go on with its old list.
    return launchctl_.run({"kickstart", "-k", fmt::format("gui/{}/{}", uid_, agent)}).status == 0;
}

} // namespace norvale
