/*
 * Builds a file's stamp from its status, with the time of modification split in two.
 */
#include "FileStamp.h"

namespace norvale {

std::optional<FileStamp> FileStamp::of(const std::string& path) {
    auto status = mac::fileStatus(path);
    return status ? of(*status) : std::nullopt;
}

std::optional<FileStamp> FileStamp::of(const mac::FileStatus& status) {
    if (!status.isFile()) return std::nullopt;
    auto modified = status.modified.time_since_epoch();
    // Rounds down before 1970 as well, so the rest is never negative: -0.25 s becomes -1 s and
    // 0.75 s.
    auto seconds = std::chrono::floor<std::chrono::seconds>(modified);
    return FileStamp{
        .device = static_cast<std::int32_t>(status.device),
        .fileID = status.fileID,
        .size = status.size,
        .seconds = seconds.count(),
        .nanoseconds = (modified - seconds).count(),
    };
}

} // namespace norvale
