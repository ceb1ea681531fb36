#pragma once

#include "SpaceSelection.h"

#include <SafeDelete/SpaceLensLock.h>
#include <optional>
#include <string>

namespace norvale {

/// Why an item of a measured place can't be removed, if anything stands against it: what holds for its path, and what
/// the scan has seen. Asks the disk.
std::optional<SpaceLensLock> itemLock(const SpaceSelection& item, const DiskTree& tree, const std::string& home);

} // namespace norvale
