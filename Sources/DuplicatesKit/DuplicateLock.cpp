/*
 * Tries the rule for app libraries first, then CapCut's folder, whose lock leaves appData empty.
 */
#include "DuplicateLock.h"

namespace norvale {

std::optional<DuplicateLock> DuplicateLock::resolve(std::string_view path) {
    if (auto lock = appDataLock(path)) return DuplicateLock{lock};
    if (path.contains("/CapCut/User Data/")) return DuplicateLock{};
    return {};
}

} // namespace norvale
