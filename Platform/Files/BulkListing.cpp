/*
 * Turns the kernel's raw directory entries into packed records of attributes. `listBulk` reads a
 * batch of names with getdents64 and hands each to a `Packer`, which asks statx about it and lets
 * a `Record` write the answers one behind another into the caller's buffer. The position in the
 * folder belongs to its open descriptor, so the next call goes on where the last one stopped. Each
 * record begins with its length and the groups it really holds, both of which are known only when
 * it is finished.
 */
#include "BulkListing.h"

#include "Attributes.h"
#include "ErrorCodes.h"
#include "MountRules.h"

#include <array>
#include <cassert>
#include <cstring>
#include <fcntl.h>
#include <string_view>
#include <sys/stat.h>
#include <sys/syscall.h>

namespace mac {
namespace {

/// What the kernel writes for each name.
struct Name {
    // The layout is the kernel's own for getdents64, so neither the order nor the widths may
    // change. `length` counts the whole entry with its padding, and a zero ends `text`.
    std::uint64_t fileID;
    std::int64_t next;
    std::uint16_t length;
    std::uint8_t type;
    char text[];
};

// A record takes at most 170 bytes more than the name, and the kernel takes at least 24 for the shortest one. So a
// buffer always has room for the records of an eighth of its size in names.
constexpr std::size_t namesShare = 8;
// Bounds the array on the stack. A buffer of 128 KiB or more makes use of all of it; one of 4 KiB
// reads 512 bytes of names at a time.
constexpr std::size_t mostNameBytes = 16 * 1024;

std::uint32_t objectType(unsigned mode) {
    switch (mode & S_IFMT) {
    case S_IFREG: return ObjectType::file;
    case S_IFDIR: return ObjectType::directory;
    case S_IFLNK: return ObjectType::link;
    case S_IFBLK: return ObjectType::blockDevice;
    case S_IFCHR: return ObjectType::characterDevice;
    case S_IFSOCK: return ObjectType::socket;
    case S_IFIFO: return ObjectType::pipe;
    default: return 0;
    }
}

// Gives one answer, never both bits: a trigger comes first. A mount that `isHomeMount` recognizes
// is reported like an ordinary folder.
std::uint32_t mountStatus(const Descriptor& folder, const char* name, const struct statx& status) {
    if (status.stx_attributes & STATX_ATTR_AUTOMOUNT) return MountStatus::trigger;
    bool isMount = (status.stx_attributes & STATX_ATTR_MOUNT_ROOT) && !isHomeMount(folder, name);
    return isMount ? MountStatus::mountPoint : 0;
}

/// Writes one record, attribute by attribute, in the order of the format.
class Record {
public:
    // Leaves 4 bytes for the length. The groups written here only keep their 20 bytes; `finish`
    // overwrites them with the real ones.
    Record(std::byte* start, const BulkRequest& request) : start_(start), at_(start + 4), request_(request) {
        put(BulkRequest{.common = CommonAttribute::returned});
    }

    // Writes as many bytes as `Value` has, so callers must pass exactly the format's type: a u32
    // in place of a u64 would shift everything behind it. What wasn't asked for takes no room.
    template <class Value>
    void add(std::uint32_t BulkRequest::* group, std::uint32_t attribute, Value value) {
        if (!(request_.*group & attribute)) return;
        returned_.*group |= attribute;
        put(value);
    }

    /// The name's bytes come last; until then the place of its reference is kept.
    void addNameReference() {
        if (!(request_.common & CommonAttribute::name)) return;
        returned_.common |= CommonAttribute::name;
        nameReference_ = at_;
        at_ += 8;
    }

    std::byte* finish(std::string_view name) {
        if (nameReference_) {
            // Counted from the reference, not from the record. With the name and the file ID asked
            // for, the reference lies at byte 24, the ID at 32 and the text at 40: the offset is
            // 16.
            auto offset = static_cast<std::int32_t>(at_ - nameReference_);
            auto size = static_cast<std::uint32_t>(name.size() + 1);
            std::memcpy(nameReference_, &offset, 4);
            std::memcpy(nameReference_ + 4, &size, 4);
            std::memcpy(at_, name.data(), name.size());
            at_[name.size()] = std::byte(0);
            // Rounds up to a multiple of 4, so that the next record starts at one too: "a.txt" has
            // size 6 but takes 8 bytes. `size` itself leaves the padding out.
            at_ += (size + 3) & ~3u;
        }
        auto length = static_cast<std::uint32_t>(at_ - start_);
        std::memcpy(start_, &length, 4);
        std::memcpy(start_ + 4, &returned_, sizeof returned_);
        return at_;
    }

private:
    // Copies bytes instead of assigning, since an 8-byte value may begin at a multiple of 4 only.
    template <class Value>
    void put(const Value& value) {
        std::memcpy(at_, &value, sizeof value);
        at_ += sizeof value;
    }

    std::byte* start_;
    std::byte* at_;
    std::byte* nameReference_ = nullptr;
    BulkRequest request_;
    BulkRequest returned_{.common = CommonAttribute::returned};
};

using Time = std::array<std::int64_t, 2>;

Time time(const statx_timestamp& time) { return {time.tv_sec, time.tv_nsec}; }

// Without a date both numbers are 0. Rounding down keeps the second one from being negative before
// 1970: half a second before it is second -1 and a rest of half a second.
Time time(const std::optional<Date>& date) {
    if (!date) return {};
    auto seconds = std::chrono::floor<std::chrono::seconds>(*date);
    return {seconds.time_since_epoch().count(), (*date - seconds).count()};
}

// A file without clones has the ID 0, no flags and a count of 1, which is itself. The typed zeros
// and ones keep the widths of the format.
void addCloneAttributes(Record& record, const std::optional<CloneIdentity>& clone) {
    auto group = &BulkRequest::extended;
    std::uint64_t flags = 0;
    if (clone) flags = ExtendedFlags::mayShareBlocks | (clone->sharesAllBlocks ? ExtendedFlags::sharesAllBlocks : 0);
    record.add(group, ExtendedAttribute::cloneID, clone ? clone->cloneID : std::uint64_t(0));
    record.add(group, ExtendedAttribute::flags, flags);
    record.add(group, ExtendedAttribute::cloneCount, clone ? clone->cloneCount : std::uint32_t(1));
}

// Lays records end to end and counts them. It doesn't check the room left, but relies on
// `listBulk` to read few enough names. The folder and the request are only referred to and must
// outlive it.
class Packer {
public:
    Packer(const Descriptor& folder, const BulkRequest& request, std::byte* to) :
        folder_(folder), request_(request), at_(to), hasExtras_(holdsExtraAttributes(folder)) {}

    void add(const char* name) {
        // A link is described itself, no automount is set off, and a network disk may answer from
        // what is cached.
        constexpr int flags = AT_SYMLINK_NOFOLLOW | AT_NO_AUTOMOUNT | AT_STATX_DONT_SYNC;
        struct statx status;
        if (::statx(folder_.get(), name, flags, STATX_BASIC_STATS | STATX_BTIME, &status) == 0)
            addReadable(name, status);
        else if (errno != ENOENT) // else it is gone since the kernel listed it
            addUnreadable(name, static_cast<std::uint32_t>(errorCode()));
    }

    int count() const { return count_; }

private:
    void addReadable(const char* name, const struct statx& status) {
        // Whether the folder is marked was asked once for the batch; in an unmarked one this saves
        // a lookup for every file.
        auto extra = hasExtras_ ? extraAttributes(folder_, name) : ExtraAttributes{};
        auto common = &BulkRequest::common, file = &BulkRequest::file;
        Record record(at_, request_);
        // These calls must keep the order of the format: a reader learns from the groups which
        // attributes are there, but finds them only by adding up sizes.
        record.addNameReference();
        // The minor number takes the lower 20 bits: major 8 and minor 1 give 0x800001.
        record.add(common, CommonAttribute::device, status.stx_dev_major << 20 | status.stx_dev_minor);
        record.add(common, CommonAttribute::objectType, objectType(status.stx_mode));
        // Compares seconds first, then nanoseconds. A file whose modification date was set back,
        // as when an archive is unpacked, counts as created at that date.
        record.add(common, CommonAttribute::created, std::min(time(status.stx_btime), time(status.stx_mtime)));
        record.add(common, CommonAttribute::modified, time(status.stx_mtime));
        record.add(common, CommonAttribute::accessed, time(status.stx_atime));
        record.add(common, CommonAttribute::flags, extra.flags);
        record.add(common, CommonAttribute::fileID, std::uint64_t(status.stx_ino));
        record.add(common, CommonAttribute::added, time(extra.added));
        if (S_ISDIR(status.stx_mode)) {
            record.add(&BulkRequest::directory, DirectoryAttribute::mountStatus, mountStatus(folder_, name, status));
        } else {
            record.add(file, FileAttribute::linkCount, std::uint32_t(status.stx_nlink));
            record.add(file, FileAttribute::totalSize, std::int64_t(status.stx_size));
            // statx counts in units of 512 bytes, whatever the block size of the disk: 8 of them
            // are 4096 bytes.
            record.add(file, FileAttribute::allocatedSize, std::int64_t(status.stx_blocks) * 512);
            addCloneAttributes(record, extra.clone);
        }
        finish(record, name);
    }

    void addUnreadable(const char* name, std::uint32_t code) {
        Record record(at_, request_);
        // The error stands before the name in the format, which moves the name's reference from
        // byte 24 to 28.
        record.add(&BulkRequest::common, CommonAttribute::error, code);
        record.addNameReference();
        finish(record, name);
    }

    void finish(Record& record, const char* name) {
        at_ = record.finish(name);
        ++count_;
    }

    const Descriptor& folder_;
    const BulkRequest& request_;
    std::byte* at_;
    bool hasExtras_;
    int count_ = 0;
};

} // namespace

std::expected<Descriptor, int> openForListing(const std::string& path) {
    // With these flags a link at the end of the path fails instead of opening the folder it leads
    // to.
    auto folder = openKeepingAccessDate(path, O_RDONLY | O_NOFOLLOW | O_DIRECTORY | O_CLOEXEC);
    if (!folder.isOpen()) return std::unexpected(errorCode());
    return folder;
}

std::expected<int, int> listBulk(const Descriptor& folder, const BulkRequest& request, std::span<std::byte> buffer) {
    assert(buffer.size() >= 4096);
    alignas(Name) char names[mostNameBytes];
    auto room = std::min(sizeof names, buffer.size() / namesShare);
    for (;;) {
        auto filled = ::syscall(SYS_getdents64, folder.get(), names, room);
        if (filled < 0) return std::unexpected(errorCode());
        if (filled == 0) return 0;
        Packer packer(folder, request, buffer.data());
        for (long at = 0; at < filled;) {
            auto* entry = reinterpret_cast<const Name*>(names + at);
            at += entry->length;
            std::string_view name = entry->text;
            if (name != "." && name != "..") packer.add(entry->text);
        }
        // A batch may leave no record, when it held only "." and ".." or files that have gone
        // since. Returning 0 then would look like the end, so the next batch is read into the same
        // buffer.
        if (packer.count() > 0) return packer.count();
    }
}

} // namespace mac
