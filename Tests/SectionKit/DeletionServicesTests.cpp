/*
 * Checks that a deleter refuses the app's own bundle and log folder and keeps its journal beside
 * the logs.
 */
#include <SectionKit/DeletionServices.h>

#include <CoreKit/FileLogSink.h>
#include <Files/Path.h>
#include <Services/Bundle.h>
#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;

TEST(DeletionServicesTest, EveryDeleterProtectsTheAppAndItsLogs) {
    auto app = mac::Bundle::main().path(), logs = mac::parent(FileLogSink::shared().fileURL());
    auto deleter = DeletionServices::makeDeleter(DeletionScope::SpaceLensItems{"/Users/ann"});
    EXPECT_EQ(deleter.journalURL, logs + "/deletions.log");
    // The root "/" contains all three paths, so a refusal can't come from a path lying outside the
    // root.
    for (const auto& path : {app, app + "/Contents", logs})
        EXPECT_EQ(deleter.validate({.url = path, .root = "/"}, std::vector<std::string>{}), SkipReason::protectedPath);
    EXPECT_THAT(DeletionServices::ownFolders("/Users/ann"), ElementsAre(logs, FileLogSink::systemLogDirectory()))
        << "a program without a bundle has no caches of its own";
}
