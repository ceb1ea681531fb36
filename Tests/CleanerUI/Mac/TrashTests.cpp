/*
 * Checks how a clean shares the Trash between itself and the helper. It removes what it can, hands
 * over what the system refuses, and moves attachments to the Trash last. A second run without the
 * helper shows what then counts as failed.
 */
#include <CleanerUI/CleanRun.h>

#include "../StandInHelper.h"
#include <Services/Users.h>
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

using namespace norvale;
using namespace testing;

/// A folder that its owner may not change keeps what is in it, as one that an administrator threw away does.
TEST(Trash, WhatTheUserMayNotRemoveGoesToTheHelper) {
    const std::string trash = mac::homeFolder() + "/.Trash";
    for (const std::string folder : {"/own", "/refused"}) {
        std::filesystem::create_directories(trash + folder);
        std::ofstream(trash + folder + "/file") << "text";
    }
    // The owner may list and enter the folder but not write to it, so the file inside cannot be
    // removed.
    std::filesystem::permissions(trash + "/refused", std::filesystem::perms(0500));
    const auto request = [&](const std::string& name) {
        return DeletionRequest{.url = trash + name, .root = trash, .mode = DeletionMode::remove};
    };
    // Bears the same name as the refused folder in the Trash, so the two must not be mixed up.
    const std::string downloads = mac::homeFolder() + "/Library/Mail Downloads", attachment = downloads + "/refused";
    std::filesystem::create_directories(downloads);
    std::ofstream(attachment) << "text";
    const DeletionRequest moved{.url = attachment, .root = downloads, .mode = DeletionMode::trash};
    const CleanBatches batches{.home = {moved, request("/refused"), request("/own")}};

    StandInHelper helper;
    helper.onEmptying = [&] { EXPECT_TRUE(std::filesystem::exists(attachment)) << "it could be emptied, too"; };
    const auto clean = [&] {
        CleanRun run(mac::homeFolder(), &helper, [](double) {});
        return mac::runToEnd(run.run(batches));
    };
    const auto report = clean();
    EXPECT_THAT(helper.emptied, ElementsAre(request("/refused")));
    ASSERT_EQ(report.outcomes.size(), 3u);
    // The outcomes follow the work, not the batch: the own folder, the refused one, then the
    // attachment.
    EXPECT_EQ(report.outcomes[1].request, request("/refused")) << "under the path that the user knows";
    EXPECT_EQ(report.outcomes[2].result, DeletionResult::trashed);
    EXPECT_EQ(report.failedCount(), 0u);

    helper.access = HelperAccess::notInstalled;
    // The refused folder alone fails; the two items that the first run dealt with are not counted.
    EXPECT_EQ(clean().failedCount(), 1u);
    // Makes the folder removable again for whoever clears this home.
    std::filesystem::permissions(trash + "/refused", std::filesystem::perms(0700));
}
