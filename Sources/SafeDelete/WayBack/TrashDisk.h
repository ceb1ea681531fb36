#pragma once

#include "TrashRecord.h"

#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// The name of a disk whose Trash holds some of the files and that isn't connected: "Backup". Those files aren't gone.
std::optional<std::string> missingDisk(const std::vector<TrashedItem>& files);

/// What the user is told about it.
std::string missingDiskText(const std::string& name);

} // namespace norvale
