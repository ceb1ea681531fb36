/*
 * Tests files against a filter and sums up files for each filter. A filter is a group and a raw
 * byte, and the group alone says to which enum the byte is cast back. Matching and adding derive
 * the age and size buckets in the same way, so given the same ages a filter's count equals the
 * number of added files that it matches.
 */
#include "FileFilter.h"

#include "LargeFilesTexts.h"

#include <Text/Localized.h>

namespace norvale {

bool FileFilter::matches(const LargeFile& file, const AgeBuckets& ages) const {
    switch (group_) {
    case Group::all: return true;
    case Group::kind: return file.kind == LargeFileKind(value_);
    case Group::age: return file.ageBucket(ages) == AgeBucket(value_);
    case Group::size: return sizeBucket(file.allocatedSize) == SizeBucket(value_);
    }
    return false;
}

std::string FileFilter::title() const {
    switch (group_) {
    case Group::all: return mac::localized("All Files");
    case Group::kind: return norvale::title(LargeFileKind(value_));
    case Group::age: return LargeFilesTexts::title(AgeBucket(value_));
    case Group::size: return LargeFilesTexts::title(SizeBucket(value_));
    }
    return {};
}

std::string_view FileFilter::symbol() const {
    switch (group_) {
    case Group::all: return "tray.full";
    case Group::kind: return norvale::symbol(LargeFileKind(value_));
    case Group::age: return "clock";
    case Group::size: return "chart.bar";
    }
    return {};
}

// Each file goes into four totals: all, its kind, its age and its size. The counts within one
// group therefore sum to the count of all files, while counts of different groups overlap.
void FilterTotals::add(const LargeFile& file, const AgeBuckets& ages) {
    for (const FileFilter& filter : {FileFilter(), FileFilter(file.kind), FileFilter(file.ageBucket(ages)),
                                     FileFilter(sizeBucket(file.allocatedSize))}) {
        Total& total = totals_[filter];
        ++total.count;
        total.bytes.add(file);
    }
}

// A filter that no file went into has no entry, which reads as zero.
std::int64_t FilterTotals::fileCount(const FileFilter& filter) const {
    auto found = totals_.find(filter);
    return found == totals_.end() ? 0 : found->second.count;
}

std::int64_t FilterTotals::fileBytes(const FileFilter& filter) const {
    auto found = totals_.find(filter);
    return found == totals_.end() ? 0 : found->second.bytes.bytes();
}

} // namespace norvale
