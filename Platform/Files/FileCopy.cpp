/*
 * Copies a file's content and then its facts between two open descriptors. copyContent goes from
 * one stretch of data to the next and leaves the holes out; copyFacts then carries over
 * attributes, owner, rights and dates. It has to come second, since writing content would change
 * the date again.
 */
#include "FileCopy.h"

#include "ErrorCodes.h"

#include <cstring>
#include <fcntl.h>
#include <linux/limits.h>
#include <string>
#include <sys/sendfile.h>
#include <sys/xattr.h>
#include <unistd.h>

namespace mac {

std::expected<void, int> copyContent(const Descriptor& from, const Descriptor& to, const struct statx& status) {
    const auto size = static_cast<off_t>(status.stx_size);
    // stx_blocks counts units of 512 bytes: a file of 1,048,576 bytes with 8 blocks holds only
    // 4,096 and is sparse.
    const bool isSparse = status.stx_blocks * 512 < status.stx_size;
    // Unlike posix_fallocate, it writes no blocks where the disk can't reserve any.
    if (!isSparse && size > 0 && ::fallocate(to.get(), 0, 0, size) != 0 && errno != EOPNOTSUPP)
        return std::unexpected(errorCode());
    off_t position = 0;
    while ((position = ::lseek(from.get(), position, SEEK_DATA)) >= 0) {
        const off_t hole = ::lseek(from.get(), position, SEEK_HOLE);
        // sendfile reads at `position` but writes at the target's own offset, which therefore has
        // to be moved past each hole.
        if (hole < 0 || ::lseek(to.get(), position, SEEK_SET) < 0) return std::unexpected(errorCode());
        while (position < hole) {
            // Moves `position` on by what it copied, perhaps less than asked for. After EINTR it
            // is unchanged, and the loop tries again.
            const auto count = ::sendfile(to.get(), from.get(), &position, static_cast<std::size_t>(hole - position));
            if (count < 0 && errno != EINTR) return std::unexpected(errorCode());
            if (count == 0) return std::unexpected(ErrorCode::busy); // somebody cuts the file off
        }
    }
    if (errno != ENXIO) return std::unexpected(errorCode()); // the answer after the last data
    // Gives the file its length when it ends in a hole, which no write has reached, and cuts off
    // what was appended to the original after its status was taken.
    if (::ftruncate(to.get(), size) != 0) return std::unexpected(errorCode());
    // A network disk tells only when a file is closed that not all of it has arrived.
    const int once = ::dup(to.get());
    // Closing a second descriptor brings out such an error while the caller's own stays open.
    return systemResult(once < 0 ? -1 : ::close(once));
}

static std::expected<void, int> copyAttributes(const Descriptor& from, const Descriptor& to) {
    std::array<char, XATTR_LIST_MAX> names;
    const auto size = ::flistxattr(from.get(), names.data(), names.size());
    // A source disk without extended attributes has nothing to copy, which is no error.
    if (size < 0) return errno == ENOTSUP ? std::expected<void, int>() : std::unexpected(errorCode());
    std::string value(XATTR_SIZE_MAX, '\0');
    // The names stand one after the other, each with a zero at its end.
    for (const char* name = names.data(); name < names.data() + size; name += std::strlen(name) + 1) {
        if (std::string_view(name).starts_with("security.")) continue; // the machine's own labels
        const auto length = ::fgetxattr(from.get(), name, value.data(), value.size());
        if (length < 0) return std::unexpected(errorCode());
        const bool isKept = ::fsetxattr(to.get(), name, value.data(), static_cast<std::size_t>(length), 0) == 0;
        // An attribute that the target disk doesn't support is left out; any other failure ends
        // the copy.
        if (!isKept && errno != ENOTSUP) return std::unexpected(errorCode());
    }
    return {};
}

std::array<timespec, 2> datesOf(const struct statx& status) {
    const auto date = [](const statx_timestamp& time) { return timespec{time.tv_sec, time.tv_nsec}; };
    return {date(status.stx_atime), date(status.stx_mtime)};
}

// In an order in which none undoes another.
std::expected<void, int> copyFacts(const Descriptor& from, const Descriptor& to, const struct statx& status) {
    if (auto copied = copyAttributes(from, to); !copied) return copied;
    // Attributes come before this, as the new owner or rights may forbid writing them. Owner comes
    // before rights, because fchown can clear the set-user-ID and set-group-ID bits that fchmod
    // then restores.
    if (::fchown(to.get(), status.stx_uid, status.stx_gid) != 0 || ::fchmod(to.get(), status.stx_mode & 07777) != 0)
        return std::unexpected(errorCode());
    return systemResult(::futimens(to.get(), datesOf(status).data()));
}

} // namespace mac
