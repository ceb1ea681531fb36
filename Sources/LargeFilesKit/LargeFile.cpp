/*
 * Answers questions about a found file, and adds up allocated sizes so that hard links aren't
 * counted twice.
 */
#include "LargeFile.h"

#include <Files/Path.h>

#include <algorithm>

namespace norvale {

std::string LargeFile::name() const { return mac::lastComponent(path); }

AgeBucket LargeFile::ageBucket(const AgeBuckets& ages) const {
    return lastUse ? ages.bucket(lastUse->date) : AgeBucket::lastWeek;
}

void AllocatedTotal::add(const LargeFile& file) {
    // Only files with several names are remembered. Two names of one 100-byte file add 100: the
    // second insert fails. File numbers are compared alone, without their disk.
    if (!file.isHardLinked() || seen_.insert(file.fileID).second) bytes_ += file.allocatedSize;
}

std::int64_t LargeFileScan::allocatedTotal(const std::vector<LargeFile>& files) {
    AllocatedTotal total;
    for (const LargeFile& file : files)
        total.add(file);
    return total.bytes();
}

LargeFileScan LargeFileScan::removing(const std::set<std::string>& paths) const {
    LargeFileScan rest{.root = root,
                       .minimumSize = minimumSize,
                       .report = report,
                       .spotlightDuration = spotlightDuration,
                       .duration = duration};
    // Copying keeps the order, so the rest is still sorted.
    std::ranges::copy_if(files, std::back_inserter(rest.files),
                         [&](const LargeFile& file) { return !paths.contains(file.path); });
    // Added up anew rather than subtracted, because a hard-linked file still counts while another
    // of its names is in the list.
    rest.totalAllocatedBytes = allocatedTotal(rest.files);
    return rest;
}

} // namespace norvale
