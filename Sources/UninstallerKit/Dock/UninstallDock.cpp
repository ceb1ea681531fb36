/*
 * Takes tiles out of the Dock or puts them back in a fixed order: save the list, restart the Dock,
 * then read what is really there. Both tasks do this on a worker and answer by that last reading,
 * not by what they were asked to change.
 */
#include "UninstallDock.h"

#include "Log.h"
#include "LogTexts.h"

#include <SafeDelete/PathRules.h>

#include <algorithm>
#include <fmt/format.h>

namespace norvale {
namespace {

/// What is left after two attempts: the Dock sometimes writes its old list back while it restarts.
std::vector<DockTile> leftAfterRemoval(const std::vector<DockTile>& tiles, DockEditing& editor) {
    auto left = tiles;
    for (int attempt = 1; attempt <= 2 && !left.empty(); ++attempt) {
        if (!editor.removeTiles(left) || !editor.restartDock()) {
            Log::uninstaller.error(fmt::format("Dock: couldn't write or restart (attempt {})", attempt));
            // left stays as it was, so these tiles count as still in the Dock.
            break;
        }
        // Only what came back goes into the second attempt.
        left = editor.tilesStillInDock(left);
    }
    return left;
}

} // namespace

mac::Task<std::vector<DockTile>> UninstallDock::remove(std::vector<DockTile> tiles) const {
    if (tiles.empty()) co_return tiles;
    // tiles lives in the coroutine's frame, so the worker can use it by reference while co_await
    // waits.
    auto left = co_await mac::onWorker([&] { return leftAfterRemoval(tiles, *editor); });
    std::erase_if(tiles, [&](const DockTile& tile) { return std::ranges::count(left, tile) > 0; });
    Log::uninstaller.info(fmt::format("Dock: removed {} left={}", quotedList(DockTile::labels(tiles)),
                                      quotedList(DockTile::labels(left))));
    co_return tiles;
}

mac::Task<std::vector<std::string>> UninstallDock::putBack(std::vector<DockTile> tiles) const {
    if (tiles.empty()) co_return {};
    auto paths = co_await mac::onWorker([&]() -> std::optional<std::set<std::string>> {
        if (!editor->restoreTiles(tiles) || !editor->restartDock()) return std::nullopt;
        return editor->appPathsInDock();
    });
    if (!paths) co_return {};
    // Compared by path, since DockPreferences writes restored entries without the tile's old guid.
    std::erase_if(tiles, [&](const DockTile& tile) {
        return std::ranges::none_of(*paths, [&](const std::string& path) { return isSamePath(path, tile.appPath); });
    });
    auto labels = DockTile::labels(tiles);
    Log::uninstaller.info("Dock: put back " + quotedList(labels));
    co_return labels;
}

} // namespace norvale
