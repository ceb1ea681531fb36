#pragma once

#include "VerifiedFile.h"
#include "WorkQueue.h"

#include <Tasks/Cancellation.h>
#include <expected>
#include <optional>
#include <ranges>
#include <utility>
#include <vector>

namespace norvale {

/// Works on numbered files with several workers, the last of `order` first, and returns the results by number.
/// `makeWorker` is called once on each worker, with the way to open files; it gives the function that turns a number
/// into a result. Files that no worker reached have the result `unread`.
template <class Result, class MakeWorker>
std::expected<std::vector<Result>, ContentHashError> readInParallel(WorkQueue<std::size_t>& queue,
                                                                    std::vector<std::size_t> order,
                                                                    const Result& unread, MakeWorker makeWorker) {
    using Numbered = std::vector<std::pair<std::size_t, Result>>;
    auto work = [&]() -> std::expected<Numbered, ContentHashError> {
        auto reading = mac::UntracedReading::begin();
        if (!reading) {
            queue.cancel();
            return std::unexpected(
                ContentHashError{ContentHashError::Kind::cannotPreserveAccessDates, reading.error()});
        }
        Numbered results;
        auto readFile = makeWorker(*reading);
        while (auto index = queue.next()) {
            results.emplace_back(*index, readFile(*index));
            queue.finishItem();
        }
        return results;
    };

    mac::CancelHandler cancelHandler([&] { queue.cancel(); });
    std::vector<Result> results(order.size(), unread);
    queue.push(std::move(order));
    auto workers = queue.runWorkers(work);
    for (auto& worker : workers)
        if (!worker) return std::unexpected(worker.error());
    if (queue.isCancelled()) return std::unexpected(ContentHashError{});
    for (auto& worker : workers)
        for (auto& [index, result] : *worker)
            results[index] = std::move(result);
    return results;
}

} // namespace norvale
