#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// In a sandbox, covers lie over most folders for the app, but not for macOS itself, which sees the disks at a second
/// place (see Platform/Mac/README.md). Only for Platform/: for what the system does without asking the user.
namespace mac {

inline constexpr std::string_view secondPlace = "/usr/libexec/mac/sandbox/disks";
inline constexpr std::string_view coversFolder = "/usr/libexec/mac/sandbox/covers";

/// Whether this program runs in a sandbox with covers.
bool hasCovers();
/// Whether what has this device number is a cover, or a part of one.
bool isCover(std::uint64_t device);

/// The path at which nothing covers the item: the same one where there are no covers.
std::string uncovered(const std::string& path);
/// The other way round: the path that the app knows.
std::string covered(std::string path);

/// `realPath` of an item that may be covered. The path itself when there is no such item.
std::string realCoveredPath(const std::string& path);

} // namespace mac
