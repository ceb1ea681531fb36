#pragma once

#include "ProgressGate.h"
#include "ReadingJob.h"
#include "ScanIssue.h"

#include <atomic>
#include <cstdint>
#include <expected>
#include <functional>
#include <numeric>
#include <span>
#include <vector>

namespace norvale {

/// The first `size` bytes of a file; fails with 5 when there are fewer.
std::expected<std::vector<std::byte>, ReadFailed> readWholeFile(const mac::Descriptor& file, std::int64_t size);

/// Reads many whole files at once and turns each one's bytes into a value, without changing an access date or fetching
/// cloud content.
struct ContentReader {
    /// Called on worker threads with the number of files done, at most once an interval.
    using ProgressHandler = std::function<void(std::int64_t)>;
    template <class T>
    using Result = std::expected<std::vector<ContentRead<T>>, ContentHashError>;

    int workerCount = 4;
    Duration progressInterval = std::chrono::milliseconds(250);

    /// One result for each request, in their order. `transform` takes a file's bytes as a `std::span<const std::byte>`;
    /// several workers call it at once. Blocks until the end or until the current task is cancelled: for workers.
    template <class Transform, class T = std::invoke_result_t<Transform&, std::span<const std::byte>>>
    Result<T> map(const std::vector<HashRequest>& requests, const ProgressHandler& progress, Transform transform) const;
};

template <class Transform, class T>
ContentReader::Result<T> ContentReader::map(const std::vector<HashRequest>& requests, const ProgressHandler& progress,
                                            Transform transform) const {
    if (requests.empty()) return {};
    WorkQueue<std::size_t> queue(workerCount);
    ProgressGate gate(progressInterval);
    std::atomic<std::int64_t> done = 0;

    auto read = [&](const mac::UntracedReading& reading, const HashRequest& request) {
        return withVerifiedFile(reading, request, [&](const mac::Descriptor& file) -> std::expected<T, ReadFailed> {
            auto bytes = readWholeFile(file, request.size);
            if (!bytes) return std::unexpected(bytes.error());
            return transform(std::span<const std::byte>(*bytes));
        });
    };
    std::vector<std::size_t> order(requests.size());
    std::iota(order.rbegin(), order.rend(), 0); // the queue gives out the last one first
    return readInParallel(queue, std::move(order), ContentRead<T>(FileChanged{}), [&](const auto& reading) {
        return [&](std::size_t index) {
            auto result = read(reading, requests[index]);
            auto doneNow = ++done;
            if (progress && gate.pass()) progress(doneNow);
            return result;
        };
    });
}

} // namespace norvale
