#pragma once

#include <Files/Attributes.h>

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// When the disk made the item, in nanoseconds since 1970. It stays the same wherever the item is moved, and tells it
/// from a later one of the same name. Nothing on disks that don't keep such dates.
std::optional<std::int64_t> birthDate(const mac::FileStatus& status);
/// Nothing for what can't be read, either.
std::optional<std::int64_t> birthDate(const std::string& path);

/// Whether an item is no longer at its place in the Trash, though another one may be. Without a date, any counts as the
/// item; what can't be examined counts as being there.
bool hasLeftTrash(const std::string& trashed, std::optional<std::int64_t> birth);

} // namespace norvale
