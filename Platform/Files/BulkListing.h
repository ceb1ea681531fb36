#pragma once

#include "Descriptor.h"

#include <cstddef>
#include <cstdint>
#include <expected>
#include <span>
#include <string>

/// The system's fastest way to read a folder: many entries a call, packed as records with the attributes asked for.
///
/// A record, little-endian and without gaps: its length (u32), the groups of attributes it holds (a BulkRequest), then
/// each of them in the order in which they stand below, of the size given there. A name is a reference: where its bytes
/// begin, counted from the reference itself (i32), and their count with a closing zero (u32).
namespace mac {

struct BulkRequest {
    std::uint32_t common = 0;
    std::uint32_t volume = 0;
    std::uint32_t directory = 0;
    std::uint32_t file = 0;
    std::uint32_t extended = 0;
};

namespace CommonAttribute {
inline constexpr std::uint32_t returned = 0x80000000; // always asked for
inline constexpr std::uint32_t error = 0x20000000;    // u32, only for entries that can't be read
inline constexpr std::uint32_t name = 0x1;            // i32, u32
inline constexpr std::uint32_t device = 0x2;          // u32
inline constexpr std::uint32_t objectType = 0x8;      // u32, see ObjectType
inline constexpr std::uint32_t created = 0x200;       // i64 seconds, i64 nanoseconds
inline constexpr std::uint32_t modified = 0x400;      // the same
inline constexpr std::uint32_t accessed = 0x1000;     // the same
inline constexpr std::uint32_t flags = 0x40000;       // u32, see FileFlags
inline constexpr std::uint32_t fileID = 0x2000000;    // u64
inline constexpr std::uint32_t added = 0x10000000;    // i64 seconds, i64 nanoseconds
} // namespace CommonAttribute

namespace DirectoryAttribute {
inline constexpr std::uint32_t mountStatus = 0x4; // u32, see MountStatus
}

namespace FileAttribute {
inline constexpr std::uint32_t linkCount = 0x1;     // u32
inline constexpr std::uint32_t totalSize = 0x2;     // i64
inline constexpr std::uint32_t allocatedSize = 0x4; // i64
} // namespace FileAttribute

namespace ExtendedAttribute {
inline constexpr std::uint32_t cloneID = 0x100;     // u64
inline constexpr std::uint32_t flags = 0x200;       // u64, see ExtendedFlags
inline constexpr std::uint32_t cloneCount = 0x1000; // u32
} // namespace ExtendedAttribute

namespace ObjectType {
inline constexpr std::uint32_t file = 1, directory = 2, blockDevice = 3, characterDevice = 4, link = 5, socket = 6,
                               pipe = 7;
}

namespace MountStatus {
inline constexpr std::uint32_t mountPoint = 0x1, trigger = 0x2;
}

namespace ExtendedFlags {
inline constexpr std::uint64_t mayShareBlocks = 0x1, sharesAllBlocks = 0x40;
}

/// Opens a folder for listing, which a link is not. Errors are macOS's numbers.
std::expected<Descriptor, int> openForListing(const std::string& path);

/// Fills the buffer with the folder's next entries and returns their number, 0 at the end. The buffer must hold at
/// least 4 KiB.
std::expected<int, int> listBulk(const Descriptor& folder, const BulkRequest& request, std::span<std::byte> buffer);

} // namespace mac
