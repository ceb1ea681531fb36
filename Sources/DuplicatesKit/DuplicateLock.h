#pragma once

#include <SafeDelete/AppDataLock.h>

#include <optional>
#include <string_view>

namespace norvale {

/// Why a copy must stay where it is: it belongs to an app's data.
struct DuplicateLock {
    /// The app's library; nothing for CapCut's own data.
    std::optional<AppDataLock> appData;

    bool isCapCut() const { return !appData; }

    /// Nothing for an ordinary file.
    static std::optional<DuplicateLock> resolve(std::string_view path);

    bool operator==(const DuplicateLock&) const = default;
};

} // namespace norvale
