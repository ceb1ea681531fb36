/*
 * Does file work relative to folders held open: each call gets a descriptor and one checked name,
 * so the path above is never looked up again. `open` reaches a folder by going down with
 * `openFolder`, one name at a time. Entries are told apart by device and inode number, which is
 * how a held entry is recognized after a move. `moveExclusively` tries a plain rename first and
 * turns to the other ways of moving only when the system says that the two folders are on
 * different devices.
 */
#include "OpenedFolder.h"

#include "CopyingMove.h"
#include "Covers.h"
#include "DiskFigures.h"
#include "ErrorCodes.h"
#include "ExclusiveRename.h"
#include "FileMode.h"
#include "Mounts.h"
#include "UncoveredMove.h"

#include <cstdio>
#include <dirent.h>
#include <fcntl.h>
#include <memory>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <sys/sysmacros.h>

namespace mac {
namespace {

/// Enough to work below the folder, also where it may be entered but not listed.
constexpr int enterFolder = O_PATH | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC;
constexpr int listFolder = O_RDONLY | O_DIRECTORY | O_CLOEXEC;

/// Whether it was opened by a program in a sandbox, and not where nothing is covered.
bool seesCovers(const OpenedFolder& folder) {
    const auto path = pathOf(folder.descriptor());
    return uncovered(path) != path;
}

bool isEntryName(std::string_view name) {
    // The set's length is given because it contains a zero byte. A name with one inside would be
    // cut there by `c_str()`: "a\0b" would mean the entry "a".
    return !name.empty() && name != "." && name != ".." && name.find_first_of(std::string_view("/\0", 2)) == name.npos;
}

std::expected<EntryStatus, int> statusAt(int folder, const char* name, int flags) {
    struct statx status;
    constexpr unsigned wanted = STATX_TYPE | STATX_MODE | STATX_INO | STATX_UID | STATX_GID | STATX_BTIME;
    // With an empty name and AT_EMPTY_PATH this describes what the descriptor itself holds, else
    // the entry of that name. Links are never followed.
    if (::statx(folder, name, flags | AT_SYMLINK_NOFOLLOW, wanted, &status) != 0) return std::unexpected(errorCode());
    // The mask 07777 drops the file type and keeps the sticky, setuid and setgid bits: mode
    // 0100644 gives 0644.
    return EntryStatus{
        .kind = kindOf(status.stx_mode),
        .identity = {makedev(status.stx_dev_major, status.stx_dev_minor), status.stx_ino},
        .owner = status.stx_uid,
        .group = status.stx_gid,
        .permissions = status.stx_mode & 07777u,
        .birth = fileDate(status.stx_btime.tv_sec, status.stx_btime.tv_nsec),
        .isMountPoint = (status.stx_attributes & STATX_ATTR_MOUNT_ROOT) != 0,
    };
}

/// Whether the entry that is held open has this name in the folder.
bool isEntry(const Descriptor& held, const OpenedFolder& folder, const std::string& name) {
    // Compares what is held with what has the name now. If either can't be asked, the answer is
    // no.
    auto found = folder.status(name), meant = statusAt(held.get(), "", AT_EMPTY_PATH);
    return found && meant && meant->identity == found->identity;
}

/// Whether these are two folders that would lie on the same disk of a real Mac, whatever the launcher mounted here.
bool areOnOneDisk(const OpenedFolder& folder, const OpenedFolder& other) {
    const auto status = folder.status(), otherStatus = other.status();
    // Whatever can't be found out counts as no, so in doubt nothing is copied. The same folder
    // twice is no as well.
    if (!status || !otherStatus || status->identity == otherStatus->identity) return false;
    // `volumeOf` counts the launcher's mounts as "/", so a home folder and "/Applications" get the
    // same path here although the kernel sees two mounts.
    const auto volume = [](const OpenedFolder& opened) { return volumeOf(pathOf(opened.descriptor())); };
    const auto first = volume(folder), second = volume(other);
    return first && second && first->path == second->path;
}

} // namespace

std::expected<OpenedFolder, int> OpenedFolder::open(std::string_view resolvedPath) {
    if (!resolvedPath.starts_with('/')) return std::unexpected(ErrorCode::invalidArgument);
    OpenedFolder folder(::open("/", enterFolder));
    if (!folder.descriptor_.isOpen()) return std::unexpected(errorCode());
    while (!resolvedPath.empty()) {
        // "/a//b" gives "", "a", "" and "b"; the empty ones are skipped. The last name has no
        // slash after it, so the minimum keeps the cut within the text. "." and ".." are refused
        // by `openFolder`.
        auto name = resolvedPath.substr(0, resolvedPath.find('/'));
        resolvedPath.remove_prefix(std::min(name.size() + 1, resolvedPath.size()));
        if (name.empty()) continue;
        auto next = folder.openFolder(std::string(name));
        if (!next) return next;
        // Assigning lets go of the level above; from here on only the deeper folder is held.
        folder = std::move(*next);
    }
    return folder;
}

std::expected<OpenedFolder, int> OpenedFolder::openFolder(const std::string& name) const {
    if (!isEntryName(name)) return std::unexpected(ErrorCode::invalidArgument);
    OpenedFolder folder(::openat(descriptor_.get(), name.c_str(), enterFolder));
    if (folder.descriptor_.isOpen()) return folder;
    // The error is taken before `status` makes a system call of its own, which could replace it.
    // The question about the link just chooses the error to report: O_NOFOLLOW has already refused
    // the link.
    int error = errorCode();
    // The system calls a link "not a directory".
    if (auto entry = status(name); entry && entry->isLink()) error = ErrorCode::tooManyLinks;
    return std::unexpected(error);
}

std::expected<OpenedFolder, int> OpenedFolder::openParent() const {
    // In "/" the entry ".." is "/" itself, so going up ends there without an error.
    OpenedFolder folder(::openat(descriptor_.get(), "..", enterFolder));
    if (!folder.descriptor_.isOpen()) return std::unexpected(errorCode());
    return folder;
}

std::expected<EntryStatus, int> OpenedFolder::status() const { return statusAt(descriptor_.get(), "", AT_EMPTY_PATH); }

std::expected<EntryStatus, int> OpenedFolder::status(const std::string& name) const {
    if (!isEntryName(name)) return std::unexpected(ErrorCode::invalidArgument);
    return statusAt(descriptor_.get(), name.c_str(), AT_NO_AUTOMOUNT);
}

std::expected<Descriptor, int> OpenedFolder::hold(const std::string& name) const {
    if (!isEntryName(name)) return std::unexpected(ErrorCode::invalidArgument);
    // O_PATH together with O_NOFOLLOW opens a link itself instead of failing.
    Descriptor entry(::openat(descriptor_.get(), name.c_str(), O_PATH | O_NOFOLLOW | O_CLOEXEC));
    if (!entry.isOpen()) return std::unexpected(errorCode());
    return entry;
}

bool OpenedFolder::isReadOnly() const {
    struct statvfs mount;
    // A folder that can't be asked counts as writable; the change itself then brings the error.
    return ::fstatvfs(descriptor_.get(), &mount) == 0 && (mount.f_flag & ST_RDONLY) != 0;
}

std::expected<std::vector<std::string>, int> OpenedFolder::names() const {
    // The folder's own descriptor can't be read from, so "." is opened again for reading. That
    // needs the right to list, and each listing starts at the beginning.
    int listing = ::openat(descriptor_.get(), ".", listFolder);
    if (listing < 0) return std::unexpected(errorCode());
    std::unique_ptr<DIR, int (*)(DIR*)> stream(::fdopendir(listing), &::closedir);
    if (!stream) {
        // The stream would have closed `listing`; without one it has to be closed here, after the
        // error is saved.
        int error = errorCode();
        ::close(listing);
        return std::unexpected(error);
    }
    std::vector<std::string> names;
    // `readdir` gives null both at the end and on failure, and only errno tells which. It is set
    // to zero before each call, as adding a name may change it.
    errno = 0;
    while (const dirent* entry = ::readdir(stream.get())) {
        if (isEntryName(entry->d_name)) names.emplace_back(entry->d_name);
        errno = 0;
    }
    if (errno != 0) return std::unexpected(errorCode());
    return names;
}

std::expected<void, int> OpenedFolder::makeFolder(const std::string& name, unsigned permissions) const {
    if (!isEntryName(name)) return std::unexpected(ErrorCode::invalidArgument);
    // Begins with rights for the owner alone, so nobody else gets in before the final permissions
    // are set.
    if (::mkdirat(descriptor_.get(), name.c_str(), 0700) != 0) return std::unexpected(errorCode());
    if (permissions == 0700) return {};
    // `mkdirat` takes away the bits of the umask, `fchmod` doesn't: with umask 022, 01333 would
    // become 01311. It needs a descriptor opened for reading, as it refuses O_PATH. If this step
    // fails, the folder stays, with its first permissions, and the error is returned.
    Descriptor made(::openat(descriptor_.get(), name.c_str(), listFolder | O_NOFOLLOW));
    return systemResult(made.isOpen() ? ::fchmod(made.get(), permissions) : -1);
}

std::expected<void, int> OpenedFolder::removeFile(const std::string& name) const {
    if (!isEntryName(name)) return std::unexpected(ErrorCode::invalidArgument);
    // Made while the entry still exists, and told to take it off only once the entry is gone; a
    // failed removal returns before that.
    DiskFigures::Removal removal(descriptor_, name);
    if (::unlinkat(descriptor_.get(), name.c_str(), 0) != 0) return std::unexpected(errorCode());
    removal.takeOff();
    return {};
}

std::expected<void, int> OpenedFolder::removeFolder(const std::string& name) const {
    if (!isEntryName(name)) return std::unexpected(ErrorCode::invalidArgument);
    return systemResult(::unlinkat(descriptor_.get(), name.c_str(), AT_REMOVEDIR));
}

std::expected<void, int> moveExclusively(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                                         const std::string& newName, const Descriptor* held) {
    if (!isEntryName(name) || !isEntryName(newName)) return std::unexpected(ErrorCode::invalidArgument);
    // The rename goes by name, so whether it moved the held entry can be seen only afterwards. A
    // wrong one goes back under its old name.
    const auto moved = renameExclusively(from, name, to, newName);
    if (moved) {
        // Names can be exchanged up to the very move. What can't be put back is told like the item: it has a way back.
        if (held && !isEntry(*held, to, newName) && renameExclusively(to, newName, from, name))
            return std::unexpected(ErrorCode::noSuchFile);
        noteAdded(to.descriptor(), newName);
        return {};
    }
    if (moved.error() != ErrorCode::crossDevice) return moved;
    // Any other error, such as a name that is taken, has been returned by now. A covered folder
    // has its own way, which comes first; copying is left to users other than 0 with both folders
    // on one disk. Else the caller gets the cross-device error.
    if (seesCovers(from)) return moveUncovered(from, name, to, newName, held);
    return ::geteuid() != 0 && areOnOneDisk(from, to) ? moveByCopying(from, name, to, newName, held) : moved;
}

bool OpenedItem::liesIn(const OpenedFolder& place, const std::string& itsName) const {
    return held ? isEntry(*held, place, itsName) : place.status(itsName).has_value();
}

} // namespace mac
