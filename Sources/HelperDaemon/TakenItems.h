#pragma once

#include <optional>
#include <string>

/// What the helper moved to a Trash, and where it lay. The user may rename what is in his Trash and lay other things
/// in its place, so an item is known by its file and not by its name. Any thread.
namespace norvale::TakenItems {

/// To be called before the item is moved away. `path` has no links.
void add(const std::string& path);

/// Where the item at this path lay; nothing for one that the helper didn't take.
std::optional<std::string> placeOf(const std::string& path);

} // namespace norvale::TakenItems
