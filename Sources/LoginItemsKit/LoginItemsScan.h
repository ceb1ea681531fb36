#pragma once

#include "LoginItem.h"

#include <chrono>
#include <cstddef>
#include <string>
#include <utility>
#include <vector>

namespace norvale {

/// What came of reading one source.
struct LoginSourceStatus {
    std::size_t count = 0;             ///< of the things read
    std::optional<std::string> reason; ///< why it couldn't be read

    static LoginSourceStatus read(std::size_t count) { return {count, std::nullopt}; }
    static LoginSourceStatus unavailable(std::string reason) { return {0, std::move(reason)}; }

    bool isRead() const { return !reason; }
    /// "3", "unavailable (no list)"
    std::string summary() const;

    bool operator==(const LoginSourceStatus&) const = default;
};

/// Everything that starts by itself, as one scan found it.
struct LoginItemsScan {
    std::vector<LoginItem> items;
    std::vector<std::pair<std::string, LoginSourceStatus>> sources; ///< in the order in which they were read
    std::set<LoginItemSource> readSources;                          ///< the ones that could be read
    std::size_t placeholderCount = 0;                               ///< launchd files without a job
    std::vector<std::string> invalidFiles;                          ///< launchd files that can't be read
    std::size_t staleRecordCount = 0;                               ///< records of helpers whose app is gone
    std::chrono::nanoseconds duration{};
};

} // namespace norvale
