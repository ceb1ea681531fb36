#pragma once

#include <chrono>
#include <cstddef>
#include <optional>

#include "DeletionRequest.h"
#include "DeletionResult.h"

namespace norvale {

struct DeletionOutcome {
    DeletionRequest request;
    DeletionResult result;
    std::optional<std::string> trashedTo; ///< where the item now lies in the Trash, when known

    bool operator==(const DeletionOutcome&) const = default;

    mac::Json toJson() const;
    static std::expected<DeletionOutcome, std::string> fromJson(const mac::Json& json);
};

/// The answer to a list of requests: one outcome for each, in their order.
struct DeletionReport {
    std::vector<DeletionOutcome> outcomes;
    bool dryRun = false;
    bool wasCancelled = false;
    std::optional<std::int64_t> freeBytesBefore;
    std::optional<std::int64_t> freeBytesAfter;
    std::chrono::nanoseconds duration{};

    bool operator==(const DeletionReport&) const = default;

    /// The same result for every request, such as when the helper can't be reached.
    static DeletionReport same(const std::vector<DeletionRequest>& requests, const DeletionResult& result, bool dryRun);

    /// This report followed by that of the next batch.
    DeletionReport merging(const DeletionReport& next) const;

    std::size_t handledCount() const;
    std::int64_t handledBytes() const;
    std::size_t skippedCount() const;
    std::size_t failedCount() const;
    /// Negative when the volume filled up meanwhile.
    std::optional<std::int64_t> freedBytes() const;

    /// " skipReasons=[not found x2] (paths: deletions.log)", or nothing. Cancelled items and open apps aren't counted.
    static std::string skipSummary(const std::vector<DeletionOutcome>& outcomes);

    mac::Json toJson() const;
    static std::expected<DeletionReport, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
