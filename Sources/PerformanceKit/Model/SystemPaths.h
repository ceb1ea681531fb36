#pragma once

#include <algorithm>
#include <string_view>

namespace norvale {

/// Whether a program at this path is a part of macOS.
constexpr bool isSystemPath(std::string_view path) {
    constexpr std::string_view folders[] = {"/System/", "/usr/", "/bin/", "/sbin/", "/Library/Apple/"};
    return !path.starts_with("/usr/local/") &&
           std::ranges::any_of(folders, [&](auto folder) { return path.starts_with(folder); });
}

/// Whether an app at this path came with macOS: the user is not asked to quit it.
constexpr bool isInSystemLibrary(std::string_view path) { return path.starts_with("/System/Library/"); }

} // namespace norvale
