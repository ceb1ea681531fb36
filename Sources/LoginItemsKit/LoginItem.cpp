#include "LoginItem.h"

#include <Text/Localized.h>

#include <array>

namespace norvale {

namespace {

constexpr std::array<std::string_view, 6> explanations{
    "Turned off in System Settings. Turn it on there.",
    "Part of an app. Turn it on or off in System Settings.",
    "Runs for the whole Mac. Turn it on or off in System Settings.",
    "Uses a name reserved for macOS. Check it in System Settings.",
    "The app could not be found. Remove it in System Settings.",
    "Turn it on or off in System Settings.",
};
static_assert(explanations.size() == mac::allCases<LoginItemLock>.size());

} // namespace

std::string explanation(LoginItemLock lock) { return mac::localized(explanations[static_cast<std::size_t>(lock)]); }

std::string LoginItem::makeID(LoginItemKind kind, const std::string& path) {
    return std::string(mac::caseName(kind)) + ":" + path;
}

} // namespace norvale
