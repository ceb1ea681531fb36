#pragma once

#include "DockEditing.h"

#include <LaunchdKit/Launchctl.h>

#include <cstdint>

namespace norvale {

/// The Dock's list in its own settings.
class DockPreferences : public DockEditing {
public:
    DockPreferences(std::uint32_t uid, Launchctl launchctl) : uid_(uid), launchctl_(launchctl) {}

    std::vector<DockTile> tiles(const std::vector<std::string>& apps) override;
    std::vector<DockTile> tilesStillInDock(const std::vector<DockTile>& tiles) override;
    std::set<std::string> appPathsInDock() override;
    bool removeTiles(const std::vector<DockTile>& tiles) override;
    bool restoreTiles(const std::vector<DockTile>& tiles) override;
    bool restartDock() override;

    /// The same as `tiles` for who may only read the file in the home folder.
    static std::vector<DockTile> readTiles(const std::string& home, const std::vector<std::string>& apps);

private:
    std::uint32_t uid_;
    Launchctl launchctl_;
};

} // namespace norvale
