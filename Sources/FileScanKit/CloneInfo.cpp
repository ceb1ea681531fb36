/*
 * Reads a file's clone identity, from its path or through a shared reader, and estimates what
 * removing the file frees.
 */
#include "CloneInfo.h"

#include <algorithm>

namespace norvale {

static std::optional<CloneInfo> cloneInfo(const std::optional<mac::CloneIdentity>& clone) {
    if (!clone) return {};
    return CloneInfo{.cloneID = clone->cloneID,
                     .cloneCount = clone->cloneCount,
                     .sharesAllBlocks = clone->sharesAllBlocks,
                     .mayShareBlocks = true,
                     .privateSize = clone->privateSize};
}

std::optional<CloneInfo> CloneInfo::read(const std::string& path) {
    return cloneInfo(mac::extraAttributes(path).clone);
}

std::optional<CloneInfo> CloneInfo::read(const std::string& path, mac::ExtraAttributeReader& reader) {
    return cloneInfo(reader.read(path).clone);
}

std::int64_t CloneInfo::freedBytes(std::int64_t allocatedSize) const {
    // With 4096 private bytes of 12288 allocated, 4096 are freed. A private size of 0 gives the
    // full allocated size, and the minimum caps a larger one.
    return mayShareBlocks && privateSize > 0 ? std::min(privateSize, allocatedSize) : allocatedSize;
}

} // namespace norvale
