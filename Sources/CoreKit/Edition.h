#pragma once

#include <string_view>

namespace norvale {

/// What a build was made as: the program's entry names it, nothing derives it.
enum class Edition {
    /// Runs in the sandbox and reaches the user's folders through folder grants.
    appStore,
    /// Has the privileged helper, the Maintenance section and the updater.
    direct,
};

constexpr std::string_view displayName(Edition edition) {
    return edition == Edition::appStore ? "App Store" : "Direct";
}
constexpr bool requiresSandbox(Edition edition) { return edition == Edition::appStore; }

} // namespace norvale
