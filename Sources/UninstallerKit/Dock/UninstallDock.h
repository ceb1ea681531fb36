#pragma once

#include "DockEditing.h"

#include <Tasks/Task.h>

#include <memory>

namespace norvale {

/// Takes apps out of the Dock and puts them back. Lives until its tasks have ended.
struct UninstallDock {
    std::shared_ptr<DockEditing> editor;

    /// Answers the tiles that are no longer in the Dock.
    mac::Task<std::vector<DockTile>> remove(std::vector<DockTile> tiles) const;
    /// Answers the labels of those that are in the Dock again.
    mac::Task<std::vector<std::string>> putBack(std::vector<DockTile> tiles) const;
};

} // namespace norvale
