/*
 * Turns what the kernel tells of a file into a `FileStatus`, asked by path, by open descriptor or
 * by name within an open folder. These ways share one `statx` call and then add the extra
 * attributes; the plain variant leaves those out. Only the lookup by path also considers covers,
 * and it answers with an error where one is in the way.
 */
#include "Attributes.h"

#include "Covers.h"
#include "ErrorCodes.h"
#include "FileMode.h"
#include "MountRules.h"
#include "Mounts.h"

#include <algorithm>
#include <fcntl.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>

namespace mac {
namespace {

Date date(const statx_timestamp& time) { return fileDate(time.tv_sec, time.tv_nsec); }

// Links aren't followed, so a link is described itself, and asking doesn't set off an automatic
// mount.
std::expected<FileStatus, int> read(int folder, const char* path, int flags) {
    struct statx status;
    if (::statx(folder, path, flags | AT_SYMLINK_NOFOLLOW | AT_NO_AUTOMOUNT, STATX_BASIC_STATS | STATX_BTIME, &status))
        return std::unexpected(errorCode());
    return FileStatus{
        .kind = kindOf(status.stx_mode),
        .isMountPoint = (status.stx_attributes & STATX_ATTR_MOUNT_ROOT) != 0,
        .permissions = status.stx_mode & 07777u,
        .owner = status.stx_uid,
        .group = status.stx_gid,
        .linkCount = status.stx_nlink,
        .device = makedev(status.stx_dev_major, status.stx_dev_minor),
        .fileID = status.stx_ino,
        .size = static_cast<std::int64_t>(status.stx_size),
        .allocatedSize = static_cast<std::int64_t>(status.stx_blocks) * 512,
        .created = std::min(date(status.stx_btime), date(status.stx_mtime)),
        .modified = date(status.stx_mtime),
        .accessed = date(status.stx_atime),
        .changed = date(status.stx_ctime),
        .birth = date(status.stx_btime),
    };
}

/// Covers refuse (EACCES) what is there and what isn't, or don't know what was made since: the disk knows.
bool mayBeCovered(const std::expected<FileStatus, int>& status) {
    if (!hasCovers()) return false;
    return status ? isCover(status->device)
                  : status.error() == ErrorCode::accessDenied || status.error() == ErrorCode::noSuchFile;
}

FileStatus with(FileStatus status, const ExtraAttributes& extra) {
    status.flags = extra.flags;
    status.added = extra.added;
    return status;
}

} // namespace

Date fileDate(std::int64_t seconds, std::int64_t nanoseconds) {
    // One second less than the range holds leaves room for the nanoseconds, so that adding them
    // can't overflow. Dates beyond it are held at the limit.
    constexpr auto most = std::chrono::floor<std::chrono::seconds>(Date::max().time_since_epoch()).count() - 1;
    auto kept = std::chrono::seconds(std::clamp(seconds, -most, most));
    return Date(kept + std::chrono::nanoseconds(nanoseconds));
}

std::expected<FileStatus, int> fileStatus(const std::string& path) {
    auto status = read(AT_FDCWD, path.c_str(), 0);
    if (mayBeCovered(status)) {
        // The second look only chooses the error: an item that exists underneath is reported as
        // access denied, a missing one with its real error. No status of a covered item gets out.
        status = read(AT_FDCWD, uncovered(path).c_str(), 0);
        return std::unexpected(status ? ErrorCode::accessDenied : status.error());
    }
    if (!status) return status;
    // The path is looked up among the mounts only if the kernel already calls it the root of one.
    status->isMountPoint = status->isMountPoint && isMountPoint(path);
    return with(*status, extraAttributes(path));
}

std::expected<FileStatus, int> fileStatus(const Descriptor& file) {
    auto status = plainFileStatus(file);
    return status ? with(*status, extraAttributes(file)) : status;
}

// The empty path together with `AT_EMPTY_PATH` makes `statx` describe the open file itself, even
// if it was renamed or deleted meanwhile.
std::expected<FileStatus, int> plainFileStatus(const Descriptor& file) { return read(file.get(), "", AT_EMPTY_PATH); }

std::expected<FileStatus, int> fileStatus(const Descriptor& folder, const std::string& name) {
    auto status = read(folder.get(), name.c_str(), 0);
    if (!status) return status;
    // A home mount is shown as an ordinary folder.
    status->isMountPoint = status->isMountPoint && !isHomeMount(folder, name);
    return with(*status, extraAttributes(folder, name));
}

// Follows links, unlike `fileStatus`: a link whose target is gone doesn't exist here. Any other
// failure, such as a folder that may not be searched, also answers false.
bool fileExists(const std::string& path) {
    struct stat status;
    return ::stat(path.c_str(), &status) == 0;
}

bool folderExists(const std::string& path) {
    struct stat status;
    return ::stat(path.c_str(), &status) == 0 && S_ISDIR(status.st_mode);
}

} // namespace mac
