#pragma once

#include <cstdint>

namespace norvale {

/// Whether the privileged helper can clean what belongs to the system.
enum class HelperAccess : std::uint8_t {
    unsupported,  ///< this edition has no helper
    notInstalled, ///< it isn't registered, not allowed, or doesn't answer
    enabled,
};

} // namespace norvale
