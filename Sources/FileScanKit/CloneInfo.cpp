#include "CloneInfo.h"

#include <Files/Attributes.h>

#include <algorithm>

namespace norvale {

std::optional<CloneInfo> CloneInfo::read(const std::string& path) {
    auto clone = mac::extraAttributes(path).clone;
    if (!clone) return {};
    return CloneInfo{.cloneID = clone->cloneID,
                     .cloneCount = clone->cloneCount,
                     .sharesAllBlocks = clone->sharesAllBlocks,
                     .mayShareBlocks = true,
                     .privateSize = clone->privateSize};
}

std::int64_t CloneInfo::freedBytes(std::int64_t allocatedSize) const {
    return mayShareBlocks && privateSize > 0 ? std::min(privateSize, allocatedSize) : allocatedSize;
}

} // namespace norvale
