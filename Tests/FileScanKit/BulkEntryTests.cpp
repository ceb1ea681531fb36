/*
 * Packs directory records byte by byte and lets BulkEntry::parse read them back. One full record
 * serves as the model: it is read whole, read behind another record, and cut at every length to
 * show that the parser stays inside its buffer. The last test needs no bytes and checks how an
 * entry's flags decide whether a directory is entered.
 */
#include <FileScanKit/BulkEntry.h>
#include <Files/Attributes.h>
#include <cstring>
#include <gtest/gtest.h>
#include <vector>

namespace norvale {
namespace {

// Puts values one after another in the machine's byte order and without padding, so the exact type
// passed to put() decides where everything after it lies.
class Record {
public:
    template <class Value>
    Record& put(Value value) {
        bytes.resize(bytes.size() + sizeof value);
        std::memcpy(bytes.data() + bytes.size() - sizeof value, &value, sizeof value);
        return *this;
    }
    Record& text(std::string_view text) {
        for (char each : text)
            put(each);
        return *this;
    }
    // Must come last, and the first value put must be a u32 placeholder: the total length is
    // written over the first four bytes.
    Record& closed() {
        auto length = static_cast<std::uint32_t>(bytes.size());
        std::memcpy(bytes.data(), &length, sizeof length);
        return *this;
    }

    std::vector<std::byte> bytes;
};

using u32 = std::uint32_t;
using i32 = std::int32_t;
using i64 = std::int64_t;
using u64 = std::uint64_t;

// As the system packs it for a file, with every attribute that any walk asks for.
Record fullRecord() {
    // The first 24 bytes are the length and five words that tell what follows. The reference to
    // the name starts at 24 and counts from its own place, so 24 + 132 = 156 is where the text
    // begins. Five letters and the closing zero end at 162, and two more zeros fill the record up
    // to 164. A field added or resized before the name changes the 132.
    return Record()
        .put(u32(0))
        .put(u32(0x92041609 | 0x2))
        .put(u32(0))
        .put(u32(0))
        .put(u32(0x7))
        .put(u32(0x1300))
        .put(i32(132))
        .put(u32(6)) // the name: 132 bytes from here, with its closing zero
        .put(u32(42))
        .put(u32(1))
        .put(i64(100))
        .put(i64(1))
        .put(i64(200))
        .put(i64(2))
        .put(i64(0))
        .put(i64(0))
        .put(u32(0x8000))
        .put(u64(99))
        .put(i64(400))
        .put(i64(4))
        .put(u32(2))
        .put(i64(5000))
        .put(i64(8192))
        .put(u64(7))
        .put(u64(0x41))
        .put(u32(3))
        .text("f\xffle.")
        .put(char(0))
        .put(char(0))
        .put(char(0))
        .closed();
}

TEST(BulkEntry, ReadsEveryAttributeAtItsPlace) {
    auto record = fullRecord().bytes;
    auto buffer = record;
    // The same record twice in a row: at offset 164 the name must be found from its own record,
    // not from the start of the buffer.
    buffer.insert(buffer.end(), record.begin(), record.end());
    for (std::size_t offset : {std::size_t(0), record.size()}) {
        auto entry = BulkEntry::parse(buffer, offset);
        EXPECT_EQ(entry.length, record.size());
        EXPECT_EQ(entry.error, 0);
        EXPECT_EQ(entry.name, "f\xffle.");
        EXPECT_EQ(entry.device, 42u);
        EXPECT_TRUE(entry.isFile());
        EXPECT_EQ(entry.created, mac::fileDate(100, 1));
        EXPECT_EQ(entry.modified, mac::fileDate(200, 2));
        // A date of zero seconds and zero nanoseconds means that there is none.
        EXPECT_EQ(entry.accessed, std::nullopt);
        EXPECT_EQ(entry.flags, mac::FileFlags::hidden);
        EXPECT_EQ(entry.fileID, 99u);
        EXPECT_EQ(entry.added, mac::fileDate(400, 4));
        EXPECT_EQ(entry.linkCount, 2u);
        EXPECT_EQ(entry.logicalSize, 5000);
        EXPECT_EQ(entry.allocatedSize, 8192);
        EXPECT_EQ(entry.cloneID, 7u);
        EXPECT_EQ(entry.extendedFlags, 0x41u);
        EXPECT_EQ(entry.cloneReferenceCount, 3u);
    }
}

TEST(BulkEntry, HasDefaultsForWhatIsMissing) {
    // The value 13 sits directly behind the five words, where the full record has its name
    // reference; the words alone tell the parser which of the two it is.
    auto record =
        Record().put(u32(0)).put(u32(0xA0000000)).put(u32(0)).put(u32(0)).put(u32(0)).put(u32(0)).put(i32(13)).closed();
    auto entry = BulkEntry::parse(record.bytes, 0);
    EXPECT_EQ(entry.error, 13);
    EXPECT_EQ(entry.name, "");
    EXPECT_EQ(entry.linkCount, 1u);
    EXPECT_EQ(entry.created, std::nullopt);
}

TEST(BulkEntry, NeverReadsBeyondTheBuffer) {
    auto whole = fullRecord().bytes;
    for (std::size_t size = 0; size < whole.size(); ++size) {
        std::vector<std::byte> cut(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(size));
        // The record still claims 164 bytes, more than there are, and is refused whole. A length
        // of 0 is the sign for that.
        EXPECT_EQ(BulkEntry::parse(cut, 0).length, 0u);
        // Below 24 bytes not even the length and the five words are complete.
        if (size < 24) continue;
        auto length = static_cast<u32>(size); // a record that claims to be shorter than what it says it holds
        std::memcpy(cut.data(), &length, sizeof length);
        auto entry = BulkEntry::parse(cut, 0);
        EXPECT_EQ(entry.length, size);
        auto* end = reinterpret_cast<const char*>(cut.data() + size);
        // The comparison is strict because the closing zero must fit too. At a size of 161 the
        // five letters of the name end exactly at the end, so the name has to be empty; from 162
        // on it may be given.
        EXPECT_TRUE(entry.name.empty() || entry.name.data() + entry.name.size() < end) << size;
    }
    // An offset beyond the end must not wrap around when it is subtracted from the size.
    EXPECT_EQ(BulkEntry::parse(whole, whole.size() + 1).length, 0u);
}

TEST(BulkEntry, DecidesWhichDirectoriesToEnter) {
    auto decide = [](u32 mountStatus, u32 flags) {
        BulkEntry entry;
        entry.mountStatus = mountStatus;
        entry.flags = flags;
        return entry.directoryDecision();
    };
    EXPECT_EQ(decide(0, mac::FileFlags::hidden), DirectoryDecision::descend);
    // Being a mount point is decided before being dataless when both apply.
    EXPECT_EQ(decide(1, mac::FileFlags::dataless), DirectoryDecision::mountPoint);
    EXPECT_EQ(decide(2, 0), DirectoryDecision::mountPoint);
    EXPECT_EQ(decide(0, mac::FileFlags::dataless), DirectoryDecision::dataless);
}

} // namespace
} // namespace norvale
