/*
 * Writes a real file, gives it clone attributes and asks how many bytes would be freed if that
 * file alone went away.
 */
#include <DuplicatesKit/DuplicateStream.h>

#include <Files/Attributes.h>
#include <Support/TempFolder.h>
#include <filesystem>
#include <gtest/gtest.h>

namespace norvale {
namespace {

class FreedAlone : public testing::Test {
protected:
    std::int64_t freed(std::optional<mac::CloneIdentity> clone, std::int64_t linkCount = 1) {
        // The single byte does not matter: size and link count are passed in, while the clone
        // identity is set on the file and not passed.
        auto path = folder.write("photo.jpg", "x");
        EXPECT_TRUE(mac::setExtraAttributes(path, {.clone = clone}));
        return DuplicateStream::freedAlone({.path = path, .allocatedSize = 100'000, .linkCount = linkCount});
    }

    TempFolder folder;
};

TEST_F(FreedAlone, CountsOnlyWhatNobodyElseHolds) {
    EXPECT_EQ(freed({}), 100'000);
    EXPECT_EQ(freed({}, 2), 0) << "another name";
    EXPECT_EQ(freed(mac::CloneIdentity{.cloneID = 7, .cloneCount = 2}), 0) << "another clone";
    EXPECT_EQ(freed(mac::CloneIdentity{.cloneID = 7, .privateSize = 4096}), 4096) << "the rest is shared";
    // Without a private size the full allocated size is the answer, not 0.
    EXPECT_EQ(freed(mac::CloneIdentity{.cloneID = 7}), 100'000) << "not known";
}

} // namespace
} // namespace norvale
