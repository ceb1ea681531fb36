#pragma once

#include <expected>
#include <optional>
#include <string>
#include <sys/types.h>

/// Moves items to the Trash and back for the Finder: the system's, too, which only user 0 can move. An item goes back
/// only to the place from which it came this way. Errors are macOS's numbers.
namespace mac::launchd {

std::expected<void, int> moveToTrash(const std::string& path, uid_t user);

/// Where an item in the Trash was. Nothing for one that got there in another way.
std::optional<std::string> originalPlace(const std::string& trashed);

std::expected<void, int> putBack(const std::string& trashed, uid_t user);

} // namespace mac::launchd
