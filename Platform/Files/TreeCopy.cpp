#include "TreeCopy.h"

#include "ErrorCodes.h"
#include "FileCopy.h"
#include "Path.h"

#include <algorithm>
#include <array>
#include <climits>
#include <fcntl.h>
#include <map>
#include <tuple>

namespace mac {
namespace {

using Result = std::expected<void, int>;

/// As the disk has it now: network disks go on to tell for a while what they remember.
std::expected<struct statx, int> statusOf(const OpenedFolder& folder, const std::string& name) {
    struct statx status;
    constexpr int itself = AT_SYMLINK_NOFOLLOW | AT_NO_AUTOMOUNT | AT_STATX_FORCE_SYNC;
    if (::statx(folder.descriptor().get(), name.c_str(), itself, STATX_BASIC_STATS, &status) != 0)
        return std::unexpected(errorCode());
    return status;
}

/// The access date stays, which the system allows to the owner alone.
Descriptor openOriginal(const OpenedFolder& folder, const std::string& name) {
    return Descriptor(
        ::openat(folder.descriptor().get(), name.c_str(), O_RDONLY | O_NOFOLLOW | O_NOATIME | O_NONBLOCK | O_CLOEXEC));
}

class Copying {
public:
    explicit Copying(const OpenedFolder& place) : place_(place.descriptor().get()) {}

    /// `path` leads from the place to the copy.
    Result copy(const OpenedFolder& from, const std::string& name, const std::string& path) {
        const auto status = statusOf(from, name);
        if (!status) return std::unexpected(status.error());
        if (status->stx_attributes & STATX_ATTR_MOUNT_ROOT) return std::unexpected(ErrorCode::busy);
        if (S_ISLNK(status->stx_mode)) return copyLink(from, name, path, *status);
        if (!S_ISREG(status->stx_mode) && !S_ISDIR(status->stx_mode)) return std::unexpected(ErrorCode::notSupported);

        const auto original = openOriginal(from, name);
        if (!original.isOpen()) return std::unexpected(errorCode());
        return S_ISDIR(status->stx_mode) ? copyFolder(from, name, original, path, *status)
                                         : copyFile(original, path, *status);
    }

private:
    Result copyFile(const Descriptor& original, const std::string& path, const struct statx& status) {
        if (status.stx_nlink > 1) {
            const std::tuple file(status.stx_dev_major, status.stx_dev_minor, status.stx_ino);
            const auto [copied, isFirst] = severalNames_.try_emplace(file, path);
            if (!isFirst) return systemResult(::linkat(place_, copied->second.c_str(), place_, path.c_str(), 0));
        }
        const Descriptor copy(::openat(place_, path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600));
        if (!copy.isOpen()) return std::unexpected(errorCode());
        const auto copied = copyContent(original, copy, status);
        return copied ? copyFacts(original, copy, status) : copied;
    }

    Result copyFolder(const OpenedFolder& from, const std::string& name, const Descriptor& original,
                      const std::string& path, const struct statx& status) {
        const auto folder = from.openFolder(name);
        const auto names = folder ? folder->names() : std::unexpected(folder.error());
        if (!names) return std::unexpected(names.error());
        if (::mkdirat(place_, path.c_str(), 0700) != 0) return std::unexpected(errorCode());
        for (const auto& entry : *names)
            if (auto copied = copy(*folder, entry, joined(path, entry)); !copied) return copied;
        const Descriptor made(::openat(place_, path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
        return made.isOpen() ? copyFacts(original, made, status) : std::unexpected(errorCode());
    }

    Result copyLink(const OpenedFolder& from, const std::string& name, const std::string& path,
                    const struct statx& status) {
        std::array<char, PATH_MAX> target{}; // ends with a zero
        if (::readlinkat(from.descriptor().get(), name.c_str(), target.data(), target.size() - 1) < 0 ||
            ::symlinkat(target.data(), place_, path.c_str()) != 0 ||
            ::fchownat(place_, path.c_str(), status.stx_uid, status.stx_gid, AT_SYMLINK_NOFOLLOW) != 0)
            return std::unexpected(errorCode());
        return systemResult(::utimensat(place_, path.c_str(), datesOf(status).data(), AT_SYMLINK_NOFOLLOW));
    }

    int place_;
    /// The first copy of each file with several names, by its device and number.
    std::map<std::tuple<std::uint32_t, std::uint32_t, std::uint64_t>, std::string> severalNames_;
};

Result addState(const OpenedFolder& folder, const std::string& name, std::vector<std::int64_t>& state) {
    const auto status = statusOf(folder, name);
    if (!status) return std::unexpected(status.error());
    for (const auto& date : {status->stx_ctime, status->stx_mtime})
        state.insert(state.end(), {date.tv_sec, date.tv_nsec});
    state.push_back(S_ISDIR(status->stx_mode) ? 0 : std::int64_t(status->stx_size)); // a folder's is the disk's affair
    if (!S_ISDIR(status->stx_mode)) return {};
    const auto inner = folder.openFolder(name);
    const auto names = inner ? inner->names() : std::unexpected(inner.error());
    if (!names) return std::unexpected(names.error());
    for (const auto& entry : *names)
        if (auto added = addState(*inner, entry, state); !added) return added;
    return {};
}

std::vector<std::string> sorted(std::vector<std::string> names) {
    std::ranges::sort(names);
    return names;
}

} // namespace

Result copyTree(const OpenedFolder& from, const std::string& name, const OpenedFolder& to) {
    return Copying(to).copy(from, name, name);
}

std::expected<std::vector<std::int64_t>, int> stateOfTree(const OpenedFolder& folder, const std::string& name) {
    std::vector<std::int64_t> state;
    if (auto added = addState(folder, name, state); !added) return std::unexpected(added.error());
    return state;
}

bool isSameTree(const OpenedFolder& folder, const OpenedFolder& other, const std::string& name) {
    const auto first = statusOf(folder, name), second = statusOf(other, name);
    if (!first || !second) return false;
    const bool isFolder = S_ISDIR(first->stx_mode);
    if ((first->stx_mode & S_IFMT) != (second->stx_mode & S_IFMT)) return false;
    if (!isFolder) return first->stx_size == second->stx_size; // a folder's is the disk's affair

    const auto inner = folder.openFolder(name), otherInner = other.openFolder(name);
    if (!inner || !otherInner) return false;
    const auto names = inner->names(), otherNames = otherInner->names();
    return names && otherNames && sorted(*names) == sorted(*otherNames) &&
           std::ranges::all_of(*names, [&](auto& entry) { return isSameTree(*inner, *otherInner, entry); });
}

Result removeTree(const OpenedFolder& folder, const std::string& name) {
    const auto inner = folder.openFolder(name);
    if (!inner) return folder.removeFile(name);
    // Its owner may always do this.
    ::fchmodat(folder.descriptor().get(), name.c_str(), 0700, AT_SYMLINK_NOFOLLOW);
    const auto names = inner->names();
    if (!names) return std::unexpected(names.error());
    for (const auto& entry : *names)
        if (auto removed = removeTree(*inner, entry); !removed) return removed;
    return folder.removeFolder(name);
}

} // namespace mac
