#pragma once

#include "ScanIssue.h"
#include "VerifiedFile.h"

#include <array>
#include <cstdint>
#include <expected>
#include <functional>
#include <variant>
#include <vector>

namespace norvale {

using Sha256Digest = std::array<std::uint8_t, 32>;

enum class HashScope {
    ends, ///< the first and the last 16 KiB; the whole file when it has at most 16 KiB
    whole,
};

/// What a file gave: its digest, or why there is none.
class HashOutcome {
public:
    /// A file read whole that holds nothing but zeros, or nothing at all.
    struct Zeros {
        bool operator==(const Zeros&) const = default;
    };

    HashOutcome(Sha256Digest digest) : result_(digest) {}
    HashOutcome(ReadFailed failed) : result_(failed) {}
    HashOutcome(Zeros zeros) : result_(zeros) {}
    HashOutcome(FileChanged changed) : result_(changed) {}

    /// Null unless the file has a digest.
    const Sha256Digest* digest() const { return std::get_if<Sha256Digest>(&result_); }
    const ReadFailed* failed() const { return std::get_if<ReadFailed>(&result_); }
    bool zeros() const { return std::holds_alternative<Zeros>(result_); }
    bool changed() const { return std::holds_alternative<FileChanged>(result_); }

    bool operator==(const HashOutcome&) const = default;

private:
    std::variant<Sha256Digest, ReadFailed, Zeros, FileChanged> result_;
};

/// Called on worker threads with the bytes read so far, at most once an interval.
using HashProgressHandler = std::function<void(std::int64_t)>;

/// SHA-256 of many files at once, without changing an access date or fetching cloud content.
struct ContentHasher {
    using Result = std::expected<std::vector<HashOutcome>, ContentHashError>;

    int workerCount = 4;
    Duration progressInterval = std::chrono::milliseconds(250);

    /// One outcome for each request, in their order. Blocks until the end or until the current task is cancelled: for
    /// workers.
    Result hash(const std::vector<HashRequest>& requests, HashScope scope, HashProgressHandler progress = {}) const;
};

} // namespace norvale
