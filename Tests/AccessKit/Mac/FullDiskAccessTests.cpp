/*
 * Checks the probe's answer for one home folder, first with its Safari folder readable and then
 * with it closed to everyone.
 */
#include <AccessKit/FullDiskAccess.h>
#include <Services/Users.h>

#include <filesystem>
#include <gtest/gtest.h>

namespace norvale {
namespace {

TEST(FullDiskAccess, IsDeniedByAFolderThatCannotBeOpened) {
    auto home = mac::homeFolder();
    std::filesystem::create_directories(home + "/Library/Safari");
    EXPECT_EQ(FullDiskAccessProbe::probe(home).state, FullDiskAccessState::granted);

    std::filesystem::permissions(home + "/Library/Safari", std::filesystem::perms::none);
    auto result = FullDiskAccessProbe::probe(home);
    EXPECT_EQ(result.state, FullDiskAccessState::denied);
    EXPECT_EQ(result.detail, "Library/Safari: Permission denied");
    // Gives the owner access back, as the folder would otherwise stay closed for whatever uses
    // this home folder next.
    std::filesystem::permissions(home + "/Library/Safari", std::filesystem::perms::owner_all);
}

} // namespace
} // namespace norvale
