#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace norvale {

/// The app whose library a file belongs to. Such files are never offered for removal.
enum class AppDataLock : std::uint8_t { music, tv, androidEmulator, androidSystemImage };

std::optional<AppDataLock> appDataLock(std::string_view path);

} // namespace norvale
