/*
 * Keeps a chosen size in memory and in the settings.
 */
#include "MinimumSize.h"

#include <Services/Settings.h>

#include <algorithm>

namespace norvale {

MinimumSize::MinimumSize(std::string settingsKey, std::vector<std::int64_t> choices, std::int64_t usual) :
    settingsKey_(std::move(settingsKey)), choices_(std::move(choices)), bytes_(usual) {
    const auto stored = mac::Settings::standard().integer(settingsKey_);
    // A stored size that is no longer among the choices is ignored, and the usual one stays.
    if (stored && std::ranges::count(choices_, *stored) > 0) bytes_ = *stored;
}

bool MinimumSize::choose(std::int64_t bytes) {
    if (bytes == bytes_) return false;
    bytes_ = bytes;
    // Written on a real change only.
    mac::Settings::standard().setInteger(settingsKey_, bytes);
    return true;
}

} // namespace norvale
