#pragma once

#include <Data/Dates.h>
#include <chrono>
#include <cstdint>
#include <functional>
#include <string>

namespace norvale {

using Duration = std::chrono::nanoseconds;

/// Something that a walk could not read; the walk went on.
struct ScanIssue {
    std::string path;
    std::int32_t code = 0;

    std::string message() const;
    bool operator==(const ScanIssue&) const = default;
};

/// Running totals of a walk.
struct ScanProgress {
    std::int64_t filesScanned = 0;
    std::int64_t directoriesScanned = 0;
    std::int64_t allocatedBytes = 0;
    Duration elapsed{};
};

/// Called on worker threads, at most once an interval, never at the end.
using ScanProgressHandler = std::function<void(const ScanProgress&)>;

/// Why a walk has no result.
struct FileScanError {
    enum class Kind { cannotReadRoot, cancelled };

    Kind kind = Kind::cancelled;
    std::string path; ///< the root, links resolved
    std::int32_t code = 0;

    bool isCancelled() const { return kind == Kind::cancelled; }
    static FileScanError cannotReadRoot(std::string path, std::int32_t code) {
        return {Kind::cannotReadRoot, std::move(path), code};
    }
    bool operator==(const FileScanError&) const = default;
};

} // namespace norvale
