#include "DuplicateStream.h"

#include <algorithm>

namespace norvale {

std::int64_t DuplicateStream::bytesFreed(const std::vector<DuplicateFile>& files,
                                         const std::optional<CloneInfo>& clone) {
    auto allocated = files.front().allocatedSize;
    if (std::ranges::any_of(files, [](const DuplicateFile& file) { return file.linkCount > 1; })) return 0;
    if (!clone) return allocated;
    if (std::ssize(files) < clone->cloneCount) return 0;
    return files.size() == 1 ? clone->freedBytes(allocated) : allocated;
}

std::int64_t DuplicateStream::freedAlone(const FoundFile& file) {
    return bytesFreed({DuplicateFile(file)}, CloneInfo::read(file.path));
}

} // namespace norvale
