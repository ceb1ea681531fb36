/*
 * Compares copies by hashing whole files, just before some of them may be removed. The targets are
 * hashed together with the first keeper, and further keepers are read one at a time until one
 * equals at least one target. That keeper then decides target by target between verified and
 * refused, while a failed hash run ends the comparison with its error.
 */
#include "CopyComparison.h"

#include <algorithm>

namespace norvale {

static ContentHasher::Result hashWhole(const CopyComparison::Files& files, const ContentHasher& hasher,
                                       const HashProgressHandler& progress = {}) {
    std::vector<HashRequest> requests;
    for (const DuplicateFile* file : files)
        requests.push_back({file->path, file->fileID, file->logicalSize});
    return hasher.hash(requests, HashScope::whole, progress);
}

static CopyComparison refusal(const CopyComparison::Files& targets, std::string_view reason) {
    CopyComparison result;
    for (const DuplicateFile* target : targets)
        result.refused.emplace_back(target, reason);
    return result;
}

std::expected<CopyComparison, ContentHashError> CopyComparison::of(const Files& targets, const Files& keepers,
                                                                   const ContentHasher& hasher,
                                                                   const HashProgressHandler& progress) {
    if (keepers.empty()) return refusal(targets, KeptReason::lastCopy);
    // The first keeper leads the list, so once its outcome is taken off the front, outcome i
    // belongs to target i.
    Files first{keepers.front()};
    first.insert(first.end(), targets.begin(), targets.end());
    auto outcomes = hashWhole(first, hasher, progress);
    if (!outcomes) return std::unexpected(outcomes.error());
    HashOutcome kept = outcomes->front();
    outcomes->erase(outcomes->begin());

    // A file that can't be read, has changed or holds nothing but zeros has no digest, and is like no other.
    const auto isLikeAny = [&] { return kept.digest() && std::ranges::count(*outcomes, kept) > 0; };
    std::size_t keeper = 0;
    // With targets A and B and keepers X and Y, Y is read only if X equals neither. Progress isn't
    // reported for Y.
    while (!isLikeAny()) {
        if (++keeper == keepers.size()) return refusal(targets, KeptReason::noLongerSame);
        const auto next = hashWhole({keepers[keeper]}, hasher);
        if (!next) return std::unexpected(next.error());
        kept = next->front();
    }

    CopyComparison result{.keeper = keepers[keeper]};
    // At least one target is verified here, because the loop above ended on a match.
    for (std::size_t i = 0; i < targets.size(); ++i) {
        if ((*outcomes)[i] == kept)
            result.verified.push_back(targets[i]);
        else
            result.refused.emplace_back(targets[i], KeptReason::copyChanged);
    }
    return result;
}

} // namespace norvale
