#pragma once

#include <Files/OpenedFolder.h>
#include <expected>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace mac {

/// The running user's Trash on the item's volume: ".Trash" in `home`, or the volume's own. A missing one is made; one
/// that is a link or another user's is refused (EPERM). Errors are macOS's error numbers.
std::expected<std::string, int> trashFor(const std::string& itemPath, const std::string& home);

/// Where the running user's own Trash lies on a volume other than the startup disk, if there is one.
std::string volumeTrash(const std::string& volume);

/// Moves an item there, under its own name or the first free variant of it, and returns its new path.
std::expected<std::string, int> moveToTrash(const OpenedItem& item, const std::string& home);

/// The names to try for an item in a Trash, in order: its own, then 20 with the time of day, such as
/// "Report 14-03-22-123.pdf" and "Report 14-03-22-123 2.pdf". A long name is cut so that these fit.
std::vector<std::string> namesInTrash(std::string_view name);

/// Moves an item into a folder under the first free of these names, which it returns; EEXIST when all are taken. When
/// another file takes the place of a held item in the last moment, that one is put back (ENOENT).
std::expected<std::string, int> moveUnderFreeName(const OpenedItem& item, const OpenedFolder& trash);

/// Takes an item's name away before it is removed, in one step: who comes then finds nothing of it, or another one.
/// After an error, it has its name, or has gone (ENOENT).
std::expected<void, int> hide(const OpenedItem& item, const std::string& hiddenName);

/// Gives it back, and returns it: the item's own name, or one that tells it from what has taken that since.
std::optional<std::string> showAgain(const OpenedItem& item, const std::string& hiddenName);

} // namespace mac
