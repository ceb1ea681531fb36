#pragma once

#include "Descriptor.h"

#include <cstddef>
#include <cstdint>
#include <expected>
#include <string>
#include <string_view>

/// Errors are macOS's numbers (see ErrorCodes.h).
namespace mac {

/// For files that the program writes itself, with a line for each of perhaps a million files.
inline constexpr std::size_t largestOwnFile = 1 << 30;

/// All bytes of a regular file. One that is larger than `limit` is refused (EFBIG): others may have made it huge, if
/// only on paper.
std::expected<std::string, int> readFile(const std::string& path, std::size_t limit = 256 << 20);

/// Replaces the file, or makes it: afterwards it holds either the old bytes or the new ones, whatever happens. An
/// existing file keeps its permissions, a new one gets `permissions`.
std::expected<void, int> replaceFile(const std::string& path, std::string_view bytes, unsigned permissions = 0644);

/// The two items, such as folders, take each other's places in one step. Both must lie on one volume (else EXDEV).
std::expected<void, int> exchange(const std::string& path, const std::string& other);

/// Removes what saves that were killed left in the folder more than a day ago. Not for folders of the user's own files.
void removeUnfinishedFiles(const std::string& folder);

/// Writes the text at the end of a file opened for reading and appending. After a line that was cut off, as on a full
/// disk, it begins on a line of its own. What can't be written is lost.
void appendLine(const Descriptor& file, std::string_view line);

} // namespace mac
