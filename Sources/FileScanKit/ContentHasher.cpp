/*
 * Hashes many files in parallel, either whole or just at both ends. ContentHasher::hash builds one
 * HashJob, which orders the requests, gives them to workers through a queue and returns an outcome
 * for each. A worker opens a file through withVerifiedFile, reads it in pieces and feeds them to
 * its own Sha256. Workers share the byte count, the progress gate and the queue's cancelled state.
 */
#include "ContentHasher.h"

#include "ProgressGate.h"
#include "ReadingJob.h"
#include "Sha256.h"

#include <Files/ErrorCodes.h>
#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <numeric>
#include <span>
#include <unistd.h>

namespace norvale {
namespace {

constexpr std::int64_t endSize = 16 * 1024;
constexpr std::size_t bufferSize = 256 * 1024; // stays in the processor's cache

struct Range {
    std::int64_t start = 0;
    std::int64_t length = 0;
};

/// Both ends of a file, which never overlap.
std::array<Range, 2> ends(std::int64_t size) {
    // 10 KiB give 10 and an empty second range; 20 KiB give 16 and the last 4; 40 KiB give 0 to 16
    // and 24 to 40.
    auto first = std::min(size, endSize);
    auto last = std::min(size - first, endSize);
    return {{{0, first}, {size - last, last}}};
}

bool isZeros(std::span<const std::byte> bytes) {
    // Compares the bytes with themselves shifted by one: when the first is zero and each equals
    // its neighbour, all are zero. The span must not be empty.
    return bytes[0] == std::byte(0) && std::memcmp(bytes.data(), bytes.data() + 1, bytes.size() - 1) == 0;
}

/// Reads again when a signal came in between.
template <class Read>
ssize_t uninterrupted(Read read) {
    ssize_t count;
    do
        count = read();
    while (count < 0 && errno == EINTR);
    return count;
}

// Serves one call of hash: it keeps a reference to the requests, which must outlive run().
class HashJob {
public:
    HashJob(const std::vector<HashRequest>& requests, HashScope scope, const ContentHasher& hasher,
            HashProgressHandler progress) :
        requests_(requests),
        scope_(scope),
        queue_(hasher.workerCount),
        gate_(hasher.progressInterval),
        progress_(std::move(progress)) {}

    ContentHasher::Result run() {
        std::vector<std::size_t> order(requests_.size());
        std::iota(order.begin(), order.end(), 0);
        // The queue gives out the last one first: the largest files, so that no worker is left with one at the end.
        // Small ones go by their ids, which mostly keeps those of a folder together: they are opened faster.
        constexpr std::int64_t large = 1 << 20;
        // Sizes are compared in whole MiB: files of 300 and 900 KiB both give 0 and go by id,
        // while one of 5 MiB gives 5 and is handed out earlier.
        std::ranges::sort(order, {}, [&](std::size_t index) {
            return std::pair(requests_[index].size / large, requests_[index].fileID);
        });
        return readInParallel(queue_, std::move(order), HashOutcome(FileChanged{}), [this](const auto& reading) {
            // The hash state and the buffer belong to the inner function and are reused from file
            // to file. So every way out of hashEnds and hashWhole calls finish(), or the next
            // digest would include leftovers of this file.
            return [this, &reading, sha256 = Sha256(), buffer = Buffer(bufferSize)](std::size_t index) mutable {
                return hashFile(reading, requests_[index], sha256, buffer);
            };
        });
    }

private:
    using Buffer = std::vector<std::byte>;

    HashOutcome hashFile(const mac::UntracedReading& reading, const HashRequest& request, Sha256& sha256,
                         Buffer& buffer) {
        auto read = withVerifiedFile(reading, request, [&](const auto& file) -> std::expected<HashOutcome, ReadFailed> {
            return scope_ == HashScope::ends ? hashEnds(file, request.size, sha256, buffer)
                                             : hashWhole(file, request.size, sha256, buffer);
        });
        if (auto* outcome = read.value()) return *outcome;
        if (auto* failed = read.failed()) return *failed;
        // Neither a value nor a failure is left: the file no longer matched its request.
        return FileChanged{};
    }

    HashOutcome hashEnds(const mac::Descriptor& file, std::int64_t size, Sha256& sha256, Buffer& buffer) {
        for (auto [start, length] : ends(size)) {
            if (length == 0) continue;
            auto count = uninterrupted(
                [&] { return ::pread(file.get(), buffer.data(), static_cast<std::size_t>(length), start); });
            // Fewer bytes than the range holds means that the file has shrunk, which counts as
            // changed and not as a read error.
            if (count != length) {
                // Kept before finish(), which could overwrite the error code.
                auto code = mac::errorCode();
                sha256.finish();
                return count < 0 ? HashOutcome(ReadFailed{code}) : FileChanged{};
            }
            add(std::span(buffer).first(static_cast<std::size_t>(count)), sha256);
        }
        return sha256.finish();
    }

    HashOutcome hashWhole(const mac::Descriptor& file, std::int64_t size, Sha256& sha256, Buffer& buffer) {
        std::int64_t total = 0;
        bool isAllZeros = true;
        while (total < size) { // what was added meanwhile shows in the file's status
            // Asked before each read, so that a cancelled job stops within one buffer even in a
            // huge file.
            auto count = queue_.isCancelled()
                             ? -1
                             : uninterrupted([&] { return ::read(file.get(), buffer.data(), buffer.size()); });
            if (count <= 0) {
                auto code = queue_.isCancelled() ? mac::ErrorCode::cancelled : mac::errorCode();
                sha256.finish();
                return count < 0 ? HashOutcome(ReadFailed{code}) : FileChanged{};
            }
            auto bytes = std::span(buffer).first(static_cast<std::size_t>(count));
            // Once a piece holds something else, the comparison is skipped for the rest of the
            // file.
            isAllZeros = isAllZeros && isZeros(bytes);
            total += count;
            add(bytes, sha256);
        }
        auto digest = sha256.finish();
        // An empty file never enters the loop and so counts as zeros as well.
        return isAllZeros ? HashOutcome(HashOutcome::Zeros{}) : digest;
    }

    void add(std::span<const std::byte> bytes, Sha256& sha256) {
        sha256.add(bytes);
        // The atomic addition returns the new sum, so each worker reports a total that includes
        // its own bytes. Two workers can still report out of order.
        auto bytesNow = bytesRead_ += static_cast<std::int64_t>(bytes.size());
        if (progress_ && gate_.pass()) progress_(bytesNow);
    }

    const std::vector<HashRequest>& requests_;
    const HashScope scope_;
    WorkQueue<std::size_t> queue_;
    std::atomic<std::int64_t> bytesRead_ = 0;
    ProgressGate gate_;
    HashProgressHandler progress_;
};

} // namespace

ContentHasher::Result ContentHasher::hash(const std::vector<HashRequest>& requests, HashScope scope,
                                          HashProgressHandler progress) const {
    if (requests.empty()) return {};
    return HashJob(requests, scope, *this, std::move(progress)).run();
}

} // namespace norvale
