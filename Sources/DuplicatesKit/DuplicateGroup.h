#pragma once

#include "DuplicateStream.h"

#include <functional>
#include <set>

namespace norvale {

/// Files with the same content, at least two of them.
struct DuplicateGroup {
    std::vector<DuplicateStream> streams; ///< by the path of their first file
    std::int64_t reclaimableBytes = 0;    ///< what can be freed at most while one copy stays

    explicit DuplicateGroup(std::vector<DuplicateStream> itsStreams);

    /// The path of its first file. No two groups of a search have the same.
    const std::string& id() const { return streams.front().files.front().path; }
    /// The length of each copy.
    std::int64_t size() const { return streams.front().files.front().logicalSize; }
    /// Stream by stream. They live as long as the group.
    std::vector<const DuplicateFile*> files() const;

    /// All copies but the best one to keep. Locked ones stay, and those whose removal would free nothing. A file with
    /// several names isn't the one to keep: it may be part of a backup, which deletes itself after some days.
    std::set<std::string> extraCopyPaths() const;
    /// What removing some of its copies frees; `isRemoved` is asked for their places in `files()`.
    std::int64_t freedBytes(const std::function<bool(std::size_t)>& isRemoved) const;
    /// The group without the copies at these paths; nothing when there is nothing left to free.
    std::optional<DuplicateGroup> removing(const std::set<std::string>& paths) const;

    bool operator==(const DuplicateGroup&) const = default;
};

} // namespace norvale
