#pragma once

#include <Files/OpenedFolder.h>

#include <expected>
#include <optional>
#include <string>

/// What the helper moved to a Trash from where its user may not write, and where it lay. The user may rename what is in
/// his Trash and lay other things in its place, and administrators may do so with folders of apps. So an item and its
/// folder are known by their files and not by their names. Any thread.
namespace norvale::TakenItems {

/// To be called before the item is moved away. Its path has no links. Answers an error number when it couldn't be
/// written down, or couldn't be told from another file: on disks that keep no creation dates (ENOTSUP), and on any but
/// the system's (EXDEV).
std::expected<void, int> add(const mac::OpenedItem& item);

/// Where the entry of the folder lay, if it was in the destination; nothing for one that the helper didn't take.
std::optional<std::string> placeOf(const mac::OpenedFolder& folder, const std::string& name,
                                   const mac::OpenedFolder& destination);

} // namespace norvale::TakenItems
