/*
 * Adds up what removing several files together frees, counting the shared blocks of clones once.
 */
#include "SimilarImageFile.h"

#include <map>

namespace norvale {

std::int64_t SimilarImageFile::freedBytes(std::span<const SimilarImageFile> files) {
    struct Clones {
        std::int64_t missing, allocatedSize;
    };
    std::int64_t bytes = 0;
    std::map<std::uint64_t, Clones> clones;
    for (const SimilarImageFile& file : files) {
        bytes += file.freedAlone;
        if (!file.cloneSet) continue;
        auto& ofSet = clones.try_emplace(file.cloneSet->id, file.cloneSet->count, file.allocatedSize).first->second;
        // A set of 3 clones starts with 3 missing, so only the third file adds the shared size.
        // Each file must be passed once.
        if (--ofSet.missing == 0) bytes += ofSet.allocatedSize;
    }
    return bytes;
}

} // namespace norvale
