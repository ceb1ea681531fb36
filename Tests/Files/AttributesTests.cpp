/*
 * Checks the attributes that are kept beside a file's ordinary status, how they come back from
 * single reads, from listings and after moves, and how dates and folder listings behave at their
 * limits. The value below is written to files and compared as a whole, so a field that gets lost
 * on the way shows up.
 */
#include <Files/Attributes.h>
#include <Files/BulkListing.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Files/OpenedFolder.h>
#include <Support/TempFolder.h>
#include <algorithm>
#include <gtest/gtest.h>

namespace mac {
namespace {

// The dates test the edges of the format: one has 5 nanoseconds that must not be rounded away, the
// other lies a day before 1970 and is negative.
const ExtraAttributes everything{.flags = FileFlags::hidden | FileFlags::dataless,
                                 .added = Date(std::chrono::seconds(1'700'000'000) + std::chrono::nanoseconds(5)),
                                 .lastUsed = Date(std::chrono::seconds(-86'400)),
                                 .clone = CloneIdentity{.cloneID = 7, .cloneCount = 3, .sharesAllBlocks = true}};

TEST(Attributes, KeepWhatOnlyAMacKnows) {
    TempFolder folder;
    auto path = folder.write("file", "text");
    // A file without any of them reads as the default value, not as an error.
    EXPECT_EQ(extraAttributes(path), ExtraAttributes());
    ASSERT_TRUE(setExtraAttributes(path, everything));
    EXPECT_EQ(extraAttributes(path), everything);

    auto listed = listFolder(folder.path());
    ASSERT_EQ(listed->size(), 1u);
    EXPECT_EQ(listed->front().status.flags, everything.flags);
    EXPECT_EQ(listed->front().status.added, everything.added);
}

TEST(Attributes, AreReadForManyFiles) {
    TempFolder folder;
    const auto plain = folder.write("plain/file", "x"), marked = folder.write("marked/file", "x"),
               other = folder.write("marked/other", "x");
    ASSERT_TRUE(setExtraAttributes(marked, everything));
    ExtraAttributeReader reader;
    // The order matters: the reader goes from one folder to another and back, and from a marked
    // file to a plain one beside it. Anything it kept from the file before would show here.
    EXPECT_EQ(reader.read(plain), ExtraAttributes());
    EXPECT_EQ(reader.read(marked), everything);
    EXPECT_EQ(reader.read(other), ExtraAttributes());
    EXPECT_EQ(reader.read(plain), ExtraAttributes());
}

TEST(Attributes, DescribeALinkAndNotItsTarget) {
    TempFolder folder;
    std::filesystem::create_symlink(folder.write("file", "long text"), folder / "link");
    std::filesystem::create_symlink("nowhere", folder / "dangling");
    EXPECT_TRUE(fileStatus(folder / "link")->isLink());
    // fileExists() follows the link, unlike fileStatus(), so the dangling one below has a status
    // but does not exist.
    EXPECT_TRUE(fileExists(folder / "link"));
    EXPECT_TRUE(fileStatus(folder / "dangling")->isLink());
    EXPECT_FALSE(fileExists(folder / "dangling"));
    EXPECT_EQ(fileStatus(folder / "missing").error(), ErrorCode::noSuchFile);
}

TEST(Attributes, GiveWhatMovedANewDateAdded) {
    TempFolder disk;
    ASSERT_TRUE(setExtraAttributes(disk.write("from/file", "x"), everything));
    disk.write("from/plain", "x");
    std::filesystem::create_symlink("nowhere", disk / "from/link");
    disk.makeFolder("to");
    auto from = OpenedFolder::open(disk / "from"), to = OpenedFolder::open(disk / "to");
    auto start = now();
    ASSERT_TRUE(moveExclusively(*from, "file", *to, "file"));
    ASSERT_TRUE(moveExclusively(*from, "link", *to, "link"));
    ASSERT_TRUE(moveExclusively(*from, "plain", *to, "plain"));
    auto moved = extraAttributes(disk / "to/file");
    EXPECT_GE(moved.added, start);
    // The old date is put back so that one comparison covers all the other fields.
    moved.added = everything.added;
    EXPECT_EQ(moved, everything) << "the rest stays";
    EXPECT_FALSE(extraAttributes(disk / "to/plain").added) << "files without a date stay so";
    EXPECT_TRUE(holdsExtraAttributes(*openForListing(disk / "to"))) << "listings show it";
}

TEST(Attributes, DateCreationNeverAfterTheLastChange) {
    TempFolder folder;
    auto path = folder.write("file", "x");
    // The file is made now but changed two days ago. created then gives way to the date of the
    // change, while birth keeps what the disk says.
    std::filesystem::last_write_time(path, std::filesystem::file_time_type::clock::now() - std::chrono::hours(48));
    auto status = fileStatus(path);
    EXPECT_EQ(status->created, status->modified);
    EXPECT_GT(status->birth, status->created);
}

TEST(Attributes, KeepDatesWithinWhatADateHolds) {
    EXPECT_EQ(fileDate(1, 5), Date(std::chrono::nanoseconds(1'000'000'005)));
    // 2^60 seconds do not fit into 64 bits as nanoseconds, which reach about 292 years to either
    // side of 1970. Such dates must end up near the limit on their own side and not wrap around.
    EXPECT_GT(fileDate(1LL << 60, 0), Date(std::chrono::hours(24 * 365 * 200)));
    EXPECT_LT(fileDate(-(1LL << 60), 0), Date(-std::chrono::hours(24 * 365 * 200)));
}

// A small buffer makes many batches: none may lose a name or bring it twice.
TEST(BulkListing, GivesEveryEntryOnce) {
    TempFolder folder;
    constexpr int count = 1000;
    // The number makes each name unique, and up to 199 more letters make their lengths differ. The
    // names alone take about 100'000 bytes, some 25 times the buffer.
    for (int i = 0; i < count; ++i)
        folder.write(std::to_string(i) + std::string(static_cast<std::size_t>(i % 200), 'x'), "");
    auto opened = openForListing(folder.path());
    ASSERT_TRUE(opened);
    std::vector<std::byte> buffer(4096);
    int listed = 0, batches = 0;
    for (;; ++batches) {
        auto now = listBulk(*opened, {.common = CommonAttribute::returned | CommonAttribute::name}, buffer);
        ASSERT_TRUE(now);
        // 0 entries mean the end, not an error.
        if (*now == 0) break;
        listed += *now;
    }
    EXPECT_EQ(listed, count);
    EXPECT_GT(batches, 10);
}

TEST(BulkListing, RefusesLinksAndFiles) {
    TempFolder folder;
    auto file = folder.write("file", "");
    std::filesystem::create_symlink(folder.path(), folder / "link");
    EXPECT_EQ(openForListing(file).error(), ErrorCode::notDirectory);
    // Refused although its target is a folder that could be listed.
    EXPECT_FALSE(openForListing(folder / "link"));
}

} // namespace
} // namespace mac
