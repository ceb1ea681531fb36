#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace norvale {

/// The app whose library a file belongs to. Such files are never offered for removal.
enum class AppDataLock : std::uint8_t { music, tv, androidEmulator, androidSystemImage };

std::optional<AppDataLock> appDataLock(std::string_view path);

/// Tells the user why such a file isn't offered, and where to remove it instead.
std::string note(AppDataLock lock);

} // namespace norvale
