#pragma once

#include <cstdint>
#include <string_view>

namespace mac {

/// Tells whoever listens for this name on the whole Mac. The answer is the system's status, 0 when it was posted, also
/// when nobody listens.
std::uint32_t postSystemNotification(std::string_view name);

} // namespace mac
