#pragma once

#include <optional>
#include <string>

namespace norvale {

/// Whether a file is gone. Nothing when that can't be told, as for one on a disk that isn't connected.
std::optional<bool> isMissing(const std::string& path);

} // namespace norvale
