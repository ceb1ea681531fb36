#pragma once

#include <cstdint>
#include <string>

namespace norvale {

/// Where an app came from.
enum class AppSource : std::uint8_t { appStore, other };

std::string displayName(AppSource source);

} // namespace norvale
