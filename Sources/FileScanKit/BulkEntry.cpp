/*
 * Decodes one record of the system's bulk directory listing into a BulkEntry. A record holds its
 * length, the set of attributes returned and then those attributes packed one after another, so
 * the parser walks it with a Cursor and takes a field only when its bit is set. A caller steps
 * from record to record by the length and stops at 0.
 */
#include "BulkEntry.h"

#include <Files/Attributes.h>
#include <cstring>

namespace norvale {
namespace {

/// Reads one field after another; beyond the end, every field is zero.
class Cursor {
public:
    explicit Cursor(std::span<const std::byte> record) : record_(record) {}

    template <class Value>
    Value take() {
        Value value{};
        // Copied rather than cast, since an 8-byte field may lie at an address that isn't a
        // multiple of 8. The position moves on even when the value doesn't fit, so everything
        // after it is zero too.
        if (at_ + sizeof value <= record_.size()) std::memcpy(&value, record_.data() + at_, sizeof value);
        at_ += sizeof value;
        return value;
    }

    std::optional<mac::Date> takeDate() {
        auto seconds = take<std::int64_t>();
        auto nanoseconds = take<std::int64_t>();
        if (seconds == 0 && nanoseconds == 0) return {};
        return mac::fileDate(seconds, nanoseconds);
    }

    std::string_view takeName() {
        // The name's offset counts from the reference itself, not from the record: a reference at
        // 24 with offset 60 puts the name at 84. The position must therefore be kept before
        // anything is taken.
        auto reference = at_;
        auto start = reference + static_cast<std::size_t>(take<std::int32_t>());
        auto size = take<std::uint32_t>(); // counts the closing zero
        // Checking start first keeps the subtraction from wrapping; adding start and size could
        // overflow instead. A size of 1 is just the closing zero.
        if (size < 2 || start > record_.size() || size > record_.size() - start) return {};
        return {reinterpret_cast<const char*>(record_.data()) + start, size - 1};
    }

private:
    std::span<const std::byte> record_;
    std::size_t at_ = 0;
};

} // namespace

BulkEntry BulkEntry::parse(std::span<const std::byte> buffer, std::size_t offset) {
    using namespace mac;
    BulkEntry entry;
    auto rest = buffer.subspan(std::min(offset, buffer.size()));
    entry.length = Cursor(rest).take<std::uint32_t>();
    // The length must cover itself and the attribute set, and the record must end inside the
    // buffer. Otherwise length becomes 0, which ends the loop of DirectoryLister::list.
    if (entry.length < sizeof(std::uint32_t) + sizeof(BulkRequest) || entry.length > rest.size()) {
        entry.length = 0;
        return entry;
    }

    // Limited to this record, so a damaged one can't take fields from the next.
    Cursor cursor(rest.first(entry.length));
    cursor.take<std::uint32_t>();
    auto returned = cursor.take<BulkRequest>();
    auto common = [&](std::uint32_t attribute) { return (returned.common & attribute) != 0; };
    // From here the order is the system's packing order, with the error ahead of the name. Moving
    // a line, or leaving out one whose attribute was requested, shifts every field behind it.
    if (common(CommonAttribute::error)) entry.error = cursor.take<std::int32_t>();
    if (common(CommonAttribute::name)) entry.name = cursor.takeName();
    if (common(CommonAttribute::device)) entry.device = cursor.take<std::uint32_t>();
    if (common(CommonAttribute::objectType)) entry.objectType = cursor.take<std::uint32_t>();
    if (common(CommonAttribute::created)) entry.created = cursor.takeDate();
    if (common(CommonAttribute::modified)) entry.modified = cursor.takeDate();
    if (common(CommonAttribute::accessed)) entry.accessed = cursor.takeDate();
    if (common(CommonAttribute::flags)) entry.flags = cursor.take<std::uint32_t>();
    if (common(CommonAttribute::fileID)) entry.fileID = cursor.take<std::uint64_t>();
    if (common(CommonAttribute::added)) entry.added = cursor.takeDate();
    if (returned.directory & DirectoryAttribute::mountStatus) entry.mountStatus = cursor.take<std::uint32_t>();
    if (returned.file & FileAttribute::linkCount) entry.linkCount = cursor.take<std::uint32_t>();
    if (returned.file & FileAttribute::totalSize) entry.logicalSize = cursor.take<std::int64_t>();
    if (returned.file & FileAttribute::allocatedSize) entry.allocatedSize = cursor.take<std::int64_t>();
    if (returned.extended & ExtendedAttribute::cloneID) entry.cloneID = cursor.take<std::uint64_t>();
    if (returned.extended & ExtendedAttribute::flags) entry.extendedFlags = cursor.take<std::uint64_t>();
    if (returned.extended & ExtendedAttribute::cloneCount) entry.cloneReferenceCount = cursor.take<std::uint32_t>();
    return entry;
}

bool BulkEntry::isDataless() const { return (flags & mac::FileFlags::dataless) != 0; }

DirectoryDecision BulkEntry::directoryDecision() const {
    // Asked before dataless, so a folder that is both counts as a mount point.
    if (mountStatus & (mac::MountStatus::mountPoint | mac::MountStatus::trigger)) return DirectoryDecision::mountPoint;
    return isDataless() ? DirectoryDecision::dataless : DirectoryDecision::descend;
}

} // namespace norvale
