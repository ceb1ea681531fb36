#pragma once

#include <Data/Dates.h>
#include <Files/BulkListing.h>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace norvale {

enum class DirectoryDecision {
    descend,
    mountPoint, ///< another volume
    dataless,   ///< a cloud placeholder
};

/// One record of the system's bulk listing. What the system didn't return has its default value.
struct BulkEntry {
    std::size_t length = 0; ///< from this record to the next; 0 when there is no whole record
    std::int32_t error = 0; ///< why the entry can't be read
    std::string_view name;  ///< its raw bytes, inside the buffer
    std::uint32_t device = 0;
    std::uint32_t objectType = 0;
    std::optional<mac::Date> created;
    std::optional<mac::Date> modified;
    std::optional<mac::Date> accessed;
    std::uint32_t flags = 0;
    std::uint64_t fileID = 0;
    std::optional<mac::Date> added;
    std::uint32_t mountStatus = 0;
    std::uint32_t linkCount = 1;
    std::int64_t logicalSize = 0;
    std::int64_t allocatedSize = 0;
    std::uint64_t cloneID = 0;
    std::uint64_t extendedFlags = 0;
    std::uint32_t cloneReferenceCount = 0;

    /// Reads the record that begins at `offset`. Never reads beyond the buffer.
    static BulkEntry parse(std::span<const std::byte> buffer, std::size_t offset);

    bool isDirectory() const { return objectType == mac::ObjectType::directory; }
    bool isFile() const { return objectType == mac::ObjectType::file; }
    bool isDataless() const;
    DirectoryDecision directoryDecision() const;
};

} // namespace norvale
