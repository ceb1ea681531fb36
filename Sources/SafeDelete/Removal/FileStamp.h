#pragma once

#include <Files/Attributes.h>

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// The identity of a regular file at one moment. A file is unchanged when its stamps of then and now exist and are
/// equal.
struct FileStamp {
    std::int32_t device = 0;
    std::uint64_t fileID = 0;
    std::int64_t size = 0;
    std::int64_t seconds = 0;
    std::int64_t nanoseconds = 0;

    /// Nothing for links, folders and what can't be read.
    static std::optional<FileStamp> of(const std::string& path);
    static std::optional<FileStamp> of(const mac::FileStatus& status);

    bool operator==(const FileStamp&) const = default;
};

} // namespace norvale
