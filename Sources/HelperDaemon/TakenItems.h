#pragma once

#include <Files/OpenedFolder.h>

#include <expected>
#include <optional>
#include <string>

/// What the helper moved to a Trash, and where it lay. The user may rename what is in his Trash and lay other things
/// in its place, so an item is known by its file and not by its name. Any thread.
namespace norvale::TakenItems {

/// To be called before the item is moved away. Its path has no links. Answers an error number when it couldn't be
/// written down.
std::expected<void, int> add(const mac::OpenedItem& item);

/// Where the entry of the folder lay; nothing for one that the helper didn't take.
std::optional<std::string> placeOf(const mac::OpenedFolder& folder, const std::string& name);

} // namespace norvale::TakenItems
