#pragma once

#include <expected>
#include <string>
#include <string_view>

/// Errors are macOS's numbers (see ErrorCodes.h).
namespace mac {

/// All bytes of a regular file.
std::expected<std::string, int> readFile(const std::string& path);

/// Replaces the file, or makes it: afterwards it holds either the old bytes or the new ones, whatever happens. An
/// existing file keeps its permissions, a new one gets `permissions`.
std::expected<void, int> replaceFile(const std::string& path, std::string_view bytes, unsigned permissions = 0644);

} // namespace mac
