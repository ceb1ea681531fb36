#pragma once

#include "DockTile.h"

#include <set>
#include <string>
#include <vector>

namespace norvale {

/// The apps in the user's Dock. Each call reads the list anew; without a readable list nothing is found or changed.
class DockEditing {
public:
    virtual ~DockEditing() = default;

    /// The places of these apps, in the Dock's order.
    virtual std::vector<DockTile> tiles(const std::vector<std::string>& apps) = 0;
    virtual std::vector<DockTile> tilesStillInDock(const std::vector<DockTile>& tiles) = 0;
    virtual std::set<std::string> appPathsInDock() = 0;

    // Both answer whether the list was saved. The Dock shows the change after a restart.
    virtual bool removeTiles(const std::vector<DockTile>& tiles) = 0;
    virtual bool restoreTiles(const std::vector<DockTile>& tiles) = 0;
    virtual bool restartDock() = 0;
};

} // namespace norvale
