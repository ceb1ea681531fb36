/*
 * Turns the kernel's mount table into the volumes that a Mac would show. Each question reads the
 * table anew; nothing is kept between calls. `mountTable` parses the lines and translates their
 * paths with `covered`, so all later comparisons use the paths that programs see, and `uncovered`
 * translates back before a path goes to the system. Mounts that the launcher made count as part of
 * the startup disk, or are left out.
 */
#include "Mounts.h"

#include "AtomicWrite.h"
#include "Covers.h"
#include "DiskFigures.h"
#include "ErrorCodes.h"
#include "MountRules.h"
#include "Path.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <ranges>
#include <sys/ioctl.h>
#include <sys/stat.h>
#include <sys/statvfs.h>

namespace mac {
namespace {

constexpr std::string_view volumesFolder = "/Volumes";
constexpr std::string_view remoteTypes[] = {"nfs", "nfs4", "cifs", "smb3", "smbfs", "ceph", "afs", "fuse.sshfs"};

/// One line of the kernel's mount table.
struct Mount {
    std::uint64_t id = 0;
    std::string source; ///< the folder of the file system that is mounted
    std::string path;
    std::string options;
    std::string type;
};

/// The table writes spaces, tabs, line ends and backslashes as "\040".
std::string unescaped(std::string_view text) {
    // An escape needs three more characters after its backslash, else the backslash is kept as it
    // is. "\040" gives 0 * 64 + 4 * 8 + 0 = 32, a space.
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        bool isEscape = text[i] == '\\' && i + 3 < text.size();
        result += isEscape ? static_cast<char>((text[i + 1] - '0') * 64 + (text[i + 2] - '0') * 8 + text[i + 3] - '0')
                           : text[i];
        if (isEscape) i += 3;
    }
    return result;
}

// "36 35 98:0 /source /path rw,noatime master:1 - ext4 /dev/sda1 rw": any number of fields before the dash.
std::optional<Mount> parseMount(std::string_view line) {
    // In the example the dash has index 7, so the type is dash[1] and the file system's own
    // options are dash[3]. Six fields must stand before the dash and three after it, or an index
    // below would leave the line.
    std::vector<std::string_view> fields;
    for (auto field : line | std::views::split(' '))
        fields.emplace_back(field.begin(), field.end());
    auto dash = std::ranges::find(fields, "-");
    if (dash - fields.begin() < 6 || fields.end() - dash < 4) return {};
    // The number ends at the space that follows it in the table, so no copy is needed. Both option
    // fields are joined, here to "rw,noatime,rw", so that "ro" counts whether the mount or its
    // file system has it.
    return Mount{.id = std::strtoull(fields[0].data(), nullptr, 10),
                 .source = unescaped(fields[3]),
                 .path = unescaped(fields[4]),
                 .options = std::string(fields[5]) + "," + std::string(dash[3]),
                 .type = std::string(dash[1])};
}

std::expected<std::vector<Mount>, int> mountTable() {
    auto text = readFile("/proc/self/mountinfo");
    if (!text) return std::unexpected(text.error());
    std::vector<Mount> mounts;
    for (auto line : *text | std::views::split('\n')) {
        auto mount = parseMount({line.begin(), line.end()});
        // Lines without the expected fields are skipped, such as the empty one after the last line
        // end.
        if (!mount) continue;
        // In a sandbox the disks are those at the second place; what lies over them is none.
        auto path = covered(mount->path);
        if (hasCovers() && path == mount->path) continue;
        mount->path = std::move(path);
        mounts.push_back(std::move(*mount));
    }
    return mounts;
}

// Compares whole options: "ro" isn't found in "errors=remount-ro".
bool hasOption(const Mount& mount, std::string_view option) {
    return std::ranges::any_of(mount.options | std::views::split(','),
                               [&](auto part) { return std::string_view(part.begin(), part.end()) == option; });
}

// Only what is mounted directly in "/Volumes" counts, nothing deeper: "/Volumes/Backup/inner" has
// another parent.
bool isVolume(const Mount& mount) { return mount.path == "/" || parent(mount.path) == volumesFolder; }

// The kernel's FS_IOC_GETFSUUID, which its older headers lack.
struct FileSystemUUID {
    std::uint8_t length;
    std::uint8_t bytes[16];
};
constexpr auto getFileSystemUUID = _IOR(0x15, 0, FileSystemUUID);

std::optional<FileSystemUUID> fileSystemUUID(const Descriptor& folder) {
    FileSystemUUID uuid{};
    // When the kernel answers with a number of another length, there is none; the way below is for
    // a failed call.
    if (::ioctl(folder.get(), getFileSystemUUID, &uuid) == 0)
        return uuid.length == sizeof uuid.bytes ? std::optional(uuid) : std::nullopt;
    // Linux before 6.9 doesn't know the call, but most file systems have a number of their own. Zero is none.
    struct statvfs figures;
    if (::fstatvfs(folder.get(), &figures) != 0 || figures.f_fsid == 0) return {};
    // Fills the first bytes only; the others are still zero from above, and so is `length`, which
    // nobody reads afterwards.
    std::memcpy(uuid.bytes, &figures.f_fsid, sizeof figures.f_fsid);
    return uuid;
}

/// Two folders of one file system can be mounted as two volumes: the folder makes the difference.
void mixIn(std::string_view source, FileSystemUUID& uuid) {
    // A mount of the whole file system keeps its number unchanged. For any other folder a hash of
    // its path changes the last eight bytes, the hash's lowest byte going into bytes[8], so the
    // same folder gives the same result each time.
    if (source == "/") return;
    std::uint64_t hash = 0xcbf29ce484222325;
    for (unsigned char byte : source)
        hash = (hash ^ byte) * 0x100000001b3;
    for (int i = 0; i < 8; ++i)
        uuid.bytes[i + 8] ^= static_cast<std::uint8_t>(hash >> (8 * i));
}

std::optional<std::string> volumeUUID(const Mount& mount) {
    // Has to open the mounted folder itself, which can wait for its disk or server. That is why
    // `mountedVolumes` leaves the UUID out.
    Descriptor folder(::open(uncovered(mount.path).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    auto uuid = folder.isOpen() ? fileSystemUUID(folder) : std::nullopt;
    if (!uuid) return {};
    mixIn(mount.source, *uuid);
    std::string text;
    for (int i = 0; i < 16; ++i) {
        char digits[3];
        std::snprintf(digits, sizeof digits, "%02X", uuid->bytes[i]);
        // Dashes before bytes 4, 6, 8 and 10 give groups of 8, 4, 4, 4 and 12 digits.
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        text += digits;
    }
    return text;
}

Volume volume(const Mount& mount) {
    bool isRoot = mount.path == "/";
    auto name = isRoot ? "Macintosh HD" : lastComponent(mount.path);
    return {.path = mount.path,
            .name = name,
            .isLocal = std::ranges::count(remoteTypes, mount.type) == 0,
            .isReadOnly = hasOption(mount, "ro"),
            .isBrowsable = !name.starts_with('.'),
            .isRoot = isRoot};
}

/// The last mount at a path hides those made there before.
const Mount* mountAt(const std::vector<Mount>& mounts, std::string_view path) {
    // Searches from the end. The result points into `mounts` and is valid only as long as that
    // vector is unchanged.
    auto found = std::ranges::find(mounts.rbegin(), mounts.rend(), path, &Mount::path);
    return found == mounts.rend() ? nullptr : &*found;
}

} // namespace

std::vector<Volume> mountedVolumes() {
    auto mounts = mountTable();
    if (!mounts) return {};
    std::vector<Volume> volumes;
    for (const auto& mount : *mounts) {
        // Compares addresses, not contents: of several mounts at one path just the last one
        // passes, so a path is never listed twice.
        if (!isVolume(mount) || mountAt(*mounts, mount.path) != &mount) continue;
        // "/" goes to the front wherever the table has it; the others keep the table's order.
        volumes.insert(mount.path == "/" ? volumes.begin() : volumes.end(), volume(mount));
    }
    return volumes;
}

std::expected<Volume, int> volumeOf(const std::string& path) {
    struct statx status;
    // A link at the end of the path is followed, so the answer is about the volume of its target.
    // Looking at a folder that is mounted on demand doesn't mount it.
    if (::statx(AT_FDCWD, uncovered(path).c_str(), AT_NO_AUTOMOUNT, STATX_MNT_ID, &status) != 0)
        return std::unexpected(errorCode());
    auto mounts = mountTable();
    if (!mounts) return std::unexpected(mounts.error());
    auto found = std::ranges::find(*mounts, status.stx_mnt_id, &Mount::id);
    // An item in "/Users/ann" with a mount of its own is told as lying on "/", and so is one whose
    // mount isn't in the table. The UUID then comes from the mount at "/" too.
    bool isOnStartupDisk = found == mounts->end() || isLaunchersMount(found->path);
    auto* mount = isOnStartupDisk ? mountAt(*mounts, "/") : &*found;
    if (!mount) return std::unexpected(ErrorCode::noSuchFile);
    auto result = volume(*mount);
    result.uuid = volumeUUID(*mount);
    return result;
}

std::expected<VolumeCapacity, int> volumeCapacity(const std::string& path) {
    struct statvfs figures;
    if (::statvfs(uncovered(path).c_str(), &figures) != 0) return std::unexpected(errorCode());
    // Block counts are in units of f_frsize: 1000 blocks of 4096 bytes are 4,096,000 bytes.
    // f_bavail leaves out what is reserved for the superuser.
    auto bytes = [&](std::uint64_t blocks) { return static_cast<std::int64_t>(blocks * figures.f_frsize); };
    DiskFigures::Space space{bytes(figures.f_blocks), bytes(figures.f_bavail)};
    auto volume = volumeOf(path);
    // The figures just asked for are the fallback, both when `DiskFigures` has none for the volume
    // and when the volume can't be found; the latter is no error here.
    if (volume) space = DiskFigures::read(volume->path).value_or(space);
    auto purgeable = volume && volume->isRoot ? DiskFigures::snapshotBytes() : 0;
    return VolumeCapacity{space.total, space.available, space.available + purgeable};
}

std::optional<std::vector<std::string>> mountPoints() {
    auto mounts = mountTable();
    if (!mounts || mounts->empty()) return {}; // there is always "/"
    std::vector<std::string> paths;
    for (const auto& mount : *mounts)
        if (!isLaunchersMount(mount.path)) paths.push_back(mount.path);
    return paths;
}

bool isMountPoint(const std::string& path) {
    struct statx status;
    // A link to a mount point is none itself. The mask can be empty because the attributes aren't
    // among the fields it selects.
    const bool isRoot = ::statx(AT_FDCWD, uncovered(path).c_str(), AT_SYMLINK_NOFOLLOW, 0, &status) == 0 &&
                        (status.stx_attributes & STATX_ATTR_MOUNT_ROOT) != 0;
    // Home mounts are denied here, but not the launcher's other ones: a mount on "/usr" gives
    // true, although `mountPoints` leaves it out.
    return isRoot && !isHomeMount(covered(path));
}

} // namespace mac
