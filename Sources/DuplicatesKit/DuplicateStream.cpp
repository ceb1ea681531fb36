/*
 * Works out the space that removing files with common storage frees, and ranks streams by how well
 * they suit as the one to keep.
 */
#include "DuplicateStream.h"

#include <Text/Characters.h>

#include <algorithm>
#include <ranges>

namespace norvale {

std::int64_t DuplicateStream::bytesFreed(const std::vector<DuplicateFile>& files,
                                         const std::optional<CloneInfo>& clone) {
    auto allocated = files.front().allocatedSize;
    // Another name may still hold the blocks.
    if (std::ranges::any_of(files, &DuplicateFile::isHardLinked)) return 0;
    if (!clone) return allocated;
    // With two of three clones removed, the third still needs the blocks, so nothing is freed.
    if (std::ssize(files) < clone->cloneCount) return 0;
    return files.size() == 1 ? clone->freedBytes(allocated) : allocated;
}

std::int64_t DuplicateStream::freedAlone(const FoundFile& file) {
    return bytesFreed({DuplicateFile(file)}, CloneInfo::read(file.path));
}

bool DuplicateStream::isLocked() const {
    return std::ranges::any_of(files, [](const DuplicateFile& file) { return file.lock.has_value(); });
}

DuplicateStream::KeeperKey DuplicateStream::keeperKey() const {
    const auto fileKey = [](const DuplicateFile& file) {
        // A file without a date sorts last; equal dates go by the shorter path.
        return std::tuple(file.addedDate.value_or(mac::Date::max()), mac::characterCount(file.path), file.path);
    };
    const auto best = std::ranges::min(files | std::views::transform(fileKey));
    const bool isDownload =
        std::ranges::all_of(files, [](const DuplicateFile& file) { return file.path.contains("/Downloads/"); });
    // False sorts before true, so one file outside of Downloads is enough to prefer the stream.
    return std::tuple_cat(std::tuple(isDownload, freedBytes), best);
}

} // namespace norvale
