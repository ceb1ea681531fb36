/*
 * Works out what a group of equal files can free and which copies may go. Space is counted by
 * stream, not by file: a stream's bytes come free only when all its files are removed, and a
 * locked stream is never offered. The estimate is made once in the constructor, so a group with
 * fewer copies is built anew.
 */
#include "DuplicateGroup.h"

#include <algorithm>

namespace norvale {

/// A locked copy stays anyway. Else one stream has to, for this estimate the one that frees least.
static std::int64_t mostFreed(const std::vector<DuplicateStream>& streams) {
    std::int64_t sum = 0, least = std::numeric_limits<std::int64_t>::max();
    bool hasLocked = false;
    for (const DuplicateStream& stream : streams) {
        if (stream.isLocked()) {
            hasLocked = true;
            continue;
        }
        sum += stream.freedBytes;
        least = std::min(least, stream.freedBytes);
    }
    // Unlocked streams that free 10, 10 and 4 give 24 beside a locked one, else 20. The list must
    // not be empty, or least would still be the largest number.
    return hasLocked ? sum : sum - least;
}

// Reads the member, not the moved parameter, which works because streams is declared first.
DuplicateGroup::DuplicateGroup(std::vector<DuplicateStream> itsStreams) :
    streams(std::move(itsStreams)), reclaimableBytes(mostFreed(streams)) {}

std::vector<const DuplicateFile*> DuplicateGroup::files() const {
    std::vector<const DuplicateFile*> all;
    for (const DuplicateStream& stream : streams)
        for (const DuplicateFile& file : stream.files)
            all.push_back(&file);
    return all;
}

std::set<std::string> DuplicateGroup::extraCopyPaths() const {
    const DuplicateStream* keeper = nullptr;
    // A locked stream stays anyway, so no keeper is chosen beside one. Otherwise the smallest
    // keeperKey wins.
    if (std::ranges::none_of(streams, &DuplicateStream::isLocked))
        for (const DuplicateStream& stream : streams)
            if (std::ranges::none_of(stream.files, &DuplicateFile::isHardLinked) &&
                (!keeper || stream.keeperKey() < keeper->keeperKey()))
                keeper = &stream;
    std::set<std::string> paths;
    for (const DuplicateStream& stream : streams)
        if (&stream != keeper && !stream.isLocked() && stream.freedBytes > 0)
            for (const DuplicateFile& file : stream.files)
                paths.insert(file.path);
    return paths;
}

std::int64_t DuplicateGroup::freedBytes(const std::function<bool(std::size_t)>& isRemoved) const {
    std::int64_t bytes = 0;
    std::size_t place = 0;
    for (const DuplicateStream& stream : streams) {
        // With streams of two files and one, the places are 0, 1 and 2. Removing 0 and 2 frees
        // only the second stream's bytes.
        const auto end = place + stream.files.size();
        bool isGone = true;
        for (; place < end; ++place)
            isGone = isGone && isRemoved(place);
        if (isGone) bytes += stream.freedBytes;
    }
    return bytes;
}

std::optional<DuplicateGroup> DuplicateGroup::removing(const std::set<std::string>& paths) const {
    std::vector<DuplicateStream> rest;
    std::size_t fileCount = 0;
    for (DuplicateStream stream : streams) {
        std::erase_if(stream.files, [&](const DuplicateFile& file) { return paths.contains(file.path); });
        fileCount += stream.files.size();
        if (!stream.files.empty()) rest.push_back(std::move(stream));
    }
    // Counts files over all streams. Leaving here also keeps an empty list from the constructor.
    if (fileCount < 2) return {};
    DuplicateGroup group(std::move(rest));
    if (group.reclaimableBytes <= 0) return {};
    return group;
}

} // namespace norvale
