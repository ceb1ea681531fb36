#pragma once

#include <cstddef>
#include <optional>
#include <string>

namespace mac {

/// The link count that macOS gives a folder: the number of items in it, and two. Elsewhere files don't count. Nothing
/// when there is no such folder; a link isn't followed.
std::optional<std::size_t> folderLinkCount(const std::string& path);

} // namespace mac
