#pragma once

#include "BulkEntry.h"

#include <Files/Path.h>
#include <expected>
#include <memory>

namespace norvale {

inline constexpr mac::BulkRequest sizeAttributes{
    .common = mac::CommonAttribute::returned | mac::CommonAttribute::error | mac::CommonAttribute::name |
              mac::CommonAttribute::device | mac::CommonAttribute::objectType | mac::CommonAttribute::flags |
              mac::CommonAttribute::fileID,
    .directory = mac::DirectoryAttribute::mountStatus,
    .file = mac::FileAttribute::linkCount | mac::FileAttribute::totalSize | mac::FileAttribute::allocatedSize,
};

/// The path without links, or as it was given where that can't be had: opening it then says why.
inline std::string resolvedRoot(const std::string& path) {
    return mac::realPath(path).value_or(mac::standardized(path));
}

/// Lists one directory after another. Each worker has its own.
class DirectoryLister {
public:
    explicit DirectoryLister(const mac::BulkRequest& request) :
        request_(request), buffer_(std::make_unique_for_overwrite<std::byte[]>(bufferSize)) {}

    /// Calls `visit` for every entry. Fails with an error code, possibly after some entries; ends early, without an
    /// error, once the queue is cancelled.
    template <class Queue, class Visit>
    std::expected<void, int> list(const std::string& path, const Queue& queue, Visit visit) {
        auto directory = mac::openForListing(path);
        if (!directory) return std::unexpected(directory.error());
        while (!queue.isCancelled()) {
            auto count = mac::listBulk(*directory, request_, {buffer_.get(), bufferSize});
            if (!count) return std::unexpected(count.error());
            if (*count == 0) break;
            for (std::size_t offset = 0; *count > 0; --*count) {
                auto entry = BulkEntry::parse({buffer_.get(), bufferSize}, offset);
                if (entry.length == 0) break;
                visit(entry);
                offset += entry.length;
            }
        }
        return {};
    }

private:
    static constexpr std::size_t bufferSize = 256 * 1024;

    mac::BulkRequest request_;
    std::unique_ptr<std::byte[]> buffer_;
};

} // namespace norvale
