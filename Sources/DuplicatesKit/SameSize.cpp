/*
 * Narrows the files of a walk to those that may be copies. It counts sizes, asks about clones just
 * for sizes that occur twice or more, and sorts by size so that equal ones form runs. Each run
 * loses the extra names of hard-linked files and is then split into streams by shared storage.
 */
#include "SameSize.h"

#include "Runs.h"

#include <Tasks/Cancellation.h>

#include <algorithm>
#include <map>
#include <set>
#include <unordered_map>

namespace norvale {
namespace {

struct Candidate {
    std::int64_t size;
    const FoundFile* file;
    std::optional<CloneInfo> clone;

    const std::string& path() const { return file->path; }
};

/// Clones are asked for in the order of the walk, folder by folder.
std::vector<Candidate> candidates(const std::vector<FoundFile>& files) {
    // Counting comes first because reading clone data asks the disk.
    std::unordered_map<std::int64_t, std::uint32_t> countOfSize;
    for (const FoundFile& file : files)
        ++countOfSize[file.logicalSize];
    std::vector<Candidate> found;
    mac::ExtraAttributeReader reader;
    for (const FoundFile& file : files) {
        if (countOfSize[file.logicalSize] < 2) continue;
        // A cancel drops what was found so far, so the caller gets an empty result.
        if (mac::isCancelled()) return {};
        found.push_back({file.logicalSize, &file, CloneInfo::read(file.path, reader)});
    }
    // Runs are built from neighbours, so without this sort one size could be split into several.
    std::ranges::sort(found, {}, &Candidate::size);
    return found;
}

/// In the order of their paths. Of the names of one file only the first takes part.
std::vector<Candidate> distinctFiles(std::span<Candidate> sameSize) {
    std::ranges::sort(sameSize, {}, &Candidate::path);
    std::set<std::uint64_t> seen;
    std::vector<Candidate> distinct;
    std::ranges::copy_if(sameSize, std::back_inserter(distinct), [&](const Candidate& candidate) {
        // With a.txt and b.txt as two names of one file, a.txt is taken and b.txt dropped. Files
        // with one link skip the set.
        return candidate.file->linkCount < 2 || seen.insert(candidate.file->fileID).second;
    });
    return distinct;
}

std::vector<DuplicateStream> streamsOf(const std::vector<Candidate>& sameSize) {
    std::vector<DuplicateStream> streams;
    std::map<std::uint64_t, std::vector<const Candidate*>> clones;
    for (const Candidate& candidate : sameSize) {
        const auto& clone = candidate.clone;
        // A clone that has blocks of its own is not grouped here, since removing it can free space
        // while the others stay.
        if (clone && clone->cloneCount > 1 && clone->sharesAllBlocks) {
            clones[clone->cloneID].push_back(&candidate);
            continue;
        }
        DuplicateStream& stream = streams.emplace_back();
        stream.files.emplace_back(*candidate.file);
        stream.freedBytes = DuplicateStream::bytesFreed(stream.files, clone);
    }
    // The members are still in the order of their paths, so the first path of a stream stands for
    // it later.
    for (const auto& [cloneID, members] : clones) {
        DuplicateStream& stream = streams.emplace_back();
        for (const Candidate* member : members)
            stream.files.emplace_back(*member->file);
        // If the disk knows three clones but the walk found two, the stream frees 0.
        stream.freedBytes = DuplicateStream::bytesFreed(stream.files, members.front()->clone);
    }
    return streams;
}

} // namespace

SameSize SameSize::among(const std::vector<FoundFile>& files) {
    SameSize result;
    auto found = candidates(files);
    const auto isSameSize = [](const Candidate& first, const Candidate& next) { return first.size == next.size; };
    forEachRun(found, isSameSize, [&](std::span<Candidate> sameSize) {
        const auto distinct = distinctFiles(sameSize);
        const auto isLocked = [](const Candidate& each) { return DuplicateLock::resolve(each.path()).has_value(); };
        // A size with one distinct file has no copies, and one with only locked files has nothing
        // to remove.
        if (distinct.size() < 2 || std::ranges::all_of(distinct, isLocked)) return;
        auto streams = streamsOf(distinct);
        // Counted before the next test, so files of sizes that are clones only are included.
        result.fileCount += std::ssize(distinct);
        // There are at least two distinct files here, so a single stream means that they are all
        // clones of one another.
        if (streams.size() == 1)
            ++result.clonesOnly;
        else
            std::ranges::move(streams, std::back_inserter(result.streams));
    });
    return result;
}

} // namespace norvale
