/*
 * Hashes the first file of each stream, which stands for its clones, then sorts by size and digest
 * so that equal streams become neighbours and can be gathered as runs.
 */
#include "SameContent.h"

#include "Runs.h"

#include <algorithm>
#include <utility>

namespace norvale {
namespace {

// Points into the outcomes and the streams, so neither may be resized or go while these are in
// use.
struct Digested {
    std::int64_t size;
    const Sha256Digest* digest;
    DuplicateStream* stream;

    // The digest is a reference, so that comparing keys compares contents and not addresses.
    std::pair<std::int64_t, const Sha256Digest&> key() const { return {size, *digest}; }
};

std::vector<HashRequest> requests(const std::vector<DuplicateStream>& streams) {
    std::vector<HashRequest> requests;
    requests.reserve(streams.size());
    for (const DuplicateStream& stream : streams) {
        const DuplicateFile& file = stream.files.front();
        requests.push_back({file.path, file.fileID, file.logicalSize});
    }
    return requests;
}

} // namespace

std::expected<SameContent, ContentHashError> SameContent::among(std::vector<DuplicateStream> streams, HashScope scope,
                                                                const ContentHasher& hasher,
                                                                HashProgressHandler progress) {
    const auto outcomes = hasher.hash(requests(streams), scope, std::move(progress));
    if (!outcomes) return std::unexpected(outcomes.error());

    SameContent result;
    std::vector<Digested> digested;
    for (std::size_t i = 0; i < streams.size(); ++i) {
        // Outcomes are matched to streams by index, in the order of the requests. One that has
        // neither a digest nor zeros counts as unreadable; zeros are left out without being
        // counted.
        const HashOutcome& outcome = (*outcomes)[i];
        if (outcome.digest())
            digested.push_back({streams[i].files.front().logicalSize, outcome.digest(), &streams[i]});
        else if (!outcome.zeros())
            ++result.unreadableCount;
    }
    std::ranges::sort(digested, {}, &Digested::key);
    const auto isSame = [](const Digested& first, const Digested& next) { return first.key() == next.key(); };
    forEachRun(digested, isSame, [&](std::span<Digested> same) {
        if (same.size() < 2) {
            // Adds 1 for a lone stream of several clones, 0 for a single file.
            result.clonesOnly += same.front().stream->files.size() > 1;
            return;
        }
        auto& set = result.sets.emplace_back();
        for (const Digested& each : same)
            set.push_back(std::move(*each.stream));
    });
    return result;
}

} // namespace norvale
