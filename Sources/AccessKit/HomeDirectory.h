#pragma once

#include <string>

/// The user's real home folder, also when the app runs sandboxed.
namespace norvale::HomeDirectory {

std::string url();
/// Links resolved.
bool isHome(const std::string& path);

} // namespace norvale::HomeDirectory
