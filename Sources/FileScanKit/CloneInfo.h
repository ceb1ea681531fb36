#pragma once

#include <Files/Attributes.h>

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// With whom a file shares its blocks.
struct CloneInfo {
    std::uint64_t cloneID = 0;   ///< the same for all clones of one file
    std::int64_t cloneCount = 1; ///< how many they are, wherever they lie
    bool sharesAllBlocks = false;
    bool mayShareBlocks = false;
    std::int64_t privateSize = 0; ///< bytes that belong to this file alone

    /// A link isn't followed. Nothing for a file that was never cloned and for one that can't be asked.
    static std::optional<CloneInfo> read(const std::string& path);
    /// The same for very many files, best in the order of their folders.
    static std::optional<CloneInfo> read(const std::string& path, mac::ExtraAttributeReader& reader);

    /// What removing this file alone frees of its `allocatedSize` when it shares only some of its blocks.
    std::int64_t freedBytes(std::int64_t allocatedSize) const;

    bool operator==(const CloneInfo&) const = default;
};

} // namespace norvale
