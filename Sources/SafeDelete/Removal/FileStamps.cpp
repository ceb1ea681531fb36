/*
 * Keeps a stamp for each path and later compares it with the disk; a missing stamp is kept, too,
 * and never counts as unchanged.
 */
#include "FileStamps.h"

namespace norvale {

void FileStamps::take(const std::string& path, std::uint64_t fileID) {
    auto stamp = FileStamp::of(path);
    if (stamp && stamp->fileID != fileID) stamp.reset();
    stamps_[path] = stamp;
}

bool FileStamps::isUnchanged(const std::string& path) const {
    const auto now = mac::fileStatus(path);
    return now && isUnchanged(path, *now);
}

bool FileStamps::isUnchanged(const std::string& path, const mac::FileStatus& now) const {
    const auto& before = stamps_.at(path);
    // Without the first test, two missing stamps would be equal and pass.
    return before && before == FileStamp::of(now);
}

bool FileStamps::areOneFile(const std::string& path, const std::string& other) const {
    const auto &one = stamps_.at(path), &two = stamps_.at(other);
    // File numbers are unique only within one device.
    return one && two && one->device == two->device && one->fileID == two->fileID;
}

} // namespace norvale
