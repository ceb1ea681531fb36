/*
 * Keeps the used space of two volumes in small files that running programs share by mapping them
 * into memory. `measure` walks a volume and writes its figures, and `read` derives the free space
 * from them. Between measurements a `Removal` notes the blocks of a file while it still exists,
 * and `takeOff` subtracts them, which spares another walk. A volume without such a file has no
 * figures to read.
 */
#include "DiskFigures.h"

#include "Covers.h"
#include "ErrorCodes.h"
#include "Mounts.h"
#include "Path.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <fcntl.h>
#include <fts.h>
#include <memory>
#include <sys/mman.h>
#include <sys/stat.h>

namespace mac::DiskFigures {
namespace {

/// What a file holds.
struct Figures {
    // This is also the layout of the file, 24 bytes in this order.
    std::int64_t total = 0, system = 0, used = 0;
};

struct Disk {
    std::string volume, file;
};

const std::array<Disk, 2> disks{
    {{"/", "/private/var/db/disk-figures/Macintosh HD"}, {"/Volumes/Backup", "/private/var/db/disk-figures/Backup"}}};

/// Null when the disk has no file.
Figures* mapped(const Disk& disk) {
    Descriptor file(::open(uncovered(disk.file).c_str(), O_RDWR | O_CLOEXEC));
    struct stat status;
    // Any other size isn't this layout, and touching a mapped page of an empty file would end the
    // program with a signal.
    if (!file.isOpen() || ::fstat(file.get(), &status) != 0 || status.st_size != sizeof(Figures)) return nullptr;
    // The mapping outlives the descriptor, which is closed on return. As it is shared, changes by
    // one program are seen by the others.
    auto* figures = ::mmap(nullptr, sizeof(Figures), PROT_READ | PROT_WRITE, MAP_SHARED, file.get(), 0);
    return figures == MAP_FAILED ? nullptr : static_cast<Figures*>(figures);
}

/// Kept until the program ends.
Figures* figuresOf(const std::string& volumePath) {
    // In the order of `disks`, since the position found there is used as the index here. Files are
    // mapped at the first call only: a null stays null even if `measure` creates the file later.
    static const std::array all{mapped(disks[0]), mapped(disks[1])};
    auto found = std::ranges::find(disks, volumePath, &Disk::volume);
    return found == disks.end() ? nullptr : all[static_cast<std::size_t>(found - disks.begin())];
}

std::uint64_t mountOf(const std::string& path) {
    struct statx status;
    int failure = ::statx(AT_FDCWD, uncovered(path).c_str(), AT_NO_AUTOMOUNT, STATX_MNT_ID, &status);
    return failure ? 0 : status.stx_mnt_id;
}

/// Asked anew each time: a disk that was away comes back as another mount.
Figures* figuresOfMount(std::uint64_t id) {
    // Asks for the mount of one disk after the other until the ID matches.
    auto found = std::ranges::find(disks, id, [](const Disk& disk) { return mountOf(disk.volume); });
    return found == disks.end() ? nullptr : figuresOf(found->volume);
}

/// The files' blocks, those with several names shared out among these.
std::int64_t bytesOn(const std::string& volumePath) {
    auto place = uncovered(volumePath);
    std::array paths{place.data(), static_cast<char*>(nullptr)};
    std::unique_ptr<FTS, int (*)(FTS*)> files(::fts_open(paths.data(), FTS_PHYSICAL | FTS_NOCHDIR | FTS_XDEV, nullptr),
                                              &::fts_close);
    std::int64_t bytes = 0;
    while (const FTSENT* entry = files ? ::fts_read(files.get()) : nullptr) {
        // FTS_XDEV stops only at another device number. A mount of the same device inside the
        // volume would be walked as well, so it is skipped here; level 0 is the volume itself.
        bool isOtherMount = entry->fts_info == FTS_D && entry->fts_level > 0 && isMountPoint(entry->fts_path);
        if (isOtherMount) ::fts_set(files.get(), const_cast<FTSENT*>(entry), FTS_SKIP);
        // Each name of a file adds its share: 24 blocks with 3 names are 12288 bytes, 4096 for
        // each. The blocks of folders and links aren't counted.
        if (entry->fts_info == FTS_F)
            bytes += entry->fts_statp->st_blocks * 512 / static_cast<std::int64_t>(entry->fts_statp->st_nlink);
    }
    return bytes;
}

} // namespace

std::optional<Space> read(const std::string& volumePath) {
    auto* figures = figuresOf(volumePath);
    if (!figures) return {};
    // Other programs may change `used` at any moment, hence the atomic read. If more is used than
    // the total, 0 is free.
    auto free = std::max<std::int64_t>(0, figures->total - std::atomic_ref(figures->used).load());
    return Space{.total = figures->total, .available = free};
}

std::int64_t snapshotBytes() { return bytesOn("/private/var/db/TimeMachine/Snapshots"); }

// `system` is added to what the walk finds: 10 and 30 bytes make 40 used.
std::expected<void, int> measure(const std::string& volumePath, std::int64_t total, std::int64_t system) {
    auto disk = std::ranges::find(disks, volumePath, &Disk::volume);
    if (disk == disks.end()) return std::unexpected(ErrorCode::invalidArgument);
    Figures figures{.total = total, .system = system, .used = system + bytesOn(volumePath)};
    // Written in place: running programs keep the file open.
    Descriptor file(::open(disk->file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666));
    // The umask may have taken bits from the mode given to open; fchmod sets them all, so that
    // programs of other users can map the file for writing.
    bool isWritten = file.isOpen() && ::fchmod(file.get(), 0666) == 0 &&
                     ::pwrite(file.get(), &figures, sizeof figures, 0) == sizeof figures;
    if (!isWritten) return std::unexpected(errorCode());
    return {};
}

// Takes the total and the system's share from the last measurement and only walks the volume anew.
// Without figures it does nothing and succeeds.
std::expected<void, int> measureAgain(const std::string& volumePath) {
    auto* figures = figuresOf(volumePath);
    if (!figures) return {};
    return measure(volumePath, figures->total, figures->system);
}

// Must be made before the file is deleted, as its blocks can't be asked for afterwards.
Removal::Removal(const Descriptor& folder, const std::string& name) {
    if (!figuresOf("/") && !figuresOf("/Volumes/Backup")) return;
    // In a sandbox a folder can be a mount of its own; at the second place its disk is one.
    auto [place, path] =
        hasCovers() ? std::pair(AT_FDCWD, uncovered(joined(pathOf(folder), name))) : std::pair(folder.get(), name);
    struct statx status;
    constexpr auto wanted = STATX_TYPE | STATX_NLINK | STATX_BLOCKS | STATX_MNT_ID;
    if (::statx(place, path.c_str(), AT_SYMLINK_NOFOLLOW, wanted, &status) != 0) return;
    // A file with further names keeps its blocks when one name goes, and `bytesOn` counts regular
    // files only.
    if (!S_ISREG(status.stx_mode) || status.stx_nlink != 1) return;
    if (auto* figures = figuresOfMount(status.stx_mnt_id)) used_ = &figures->used;
    bytes_ = static_cast<std::int64_t>(status.stx_blocks) * 512;
}

// Call it once, after the file has gone: each call subtracts again. It is atomic because other
// programs may subtract from the same number.
void Removal::takeOff() const {
    if (used_) std::atomic_ref(*used_) -= bytes_;
}

} // namespace mac::DiskFigures
