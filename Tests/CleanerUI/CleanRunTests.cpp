/*
 * Runs whole cleans in a test home and checks what becomes of each item, in which order and with
 * what progress. The fixture builds requests below that home, runs the batches to their end and
 * turns the outcomes into short lines. Several tests change the home so that it no longer fits the
 * batches, because the run has to look again before it deletes.
 */
#include <CleanerUI/CleanRun.h>

#include <CoreKit/LogRecorder.h>
#include <Support/TestApp.h>
#include <Support/TestHome.h>
#include <gmock/gmock.h>

#include "StandInHelper.h"

using namespace norvale;
using namespace testing;

namespace {

struct CleanRunTest : Test {
    TestHome home;
    StandInHelper helper;

    DeletionRequest request(const std::string& path, const std::string& root) {
        return {.url = home / path, .root = home / root, .mode = DeletionMode::remove};
    }
    // A null cleaner stands for a missing helper. Progress is not cleared here, so it adds up over
    // the runs of one test.
    std::vector<std::string> run(CleanBatches batches, SystemCleaner* cleaner) {
        CleanRun clean(home.path(), cleaner, [this](double now) { progress.push_back(now); });
        const auto report = mac::runToEnd(clean.run(std::move(batches)));
        // Each line is the path below the home, a colon and the journal word. The + 1 drops the
        // slash after the home's path, so requests have to lie inside it.
        std::vector<std::string> lines;
        for (const auto& [request, result, trashedTo] : report.outcomes)
            lines.push_back(request.url.substr(home.path().size() + 1) + ": " + result.journalWord());
        return lines;
    }
    std::vector<double> progress;
};

} // namespace

TEST_F(CleanRunTest, SendsSystemItemsToTheHelper) {
    const CleanBatches batches{.system = {request("system", "")}};
    EXPECT_THAT(run(batches, nullptr), ElementsAre("system: FAILED (0 helper not available)"));
    EXPECT_THAT(run(batches, &helper), ElementsAre("system: DELETED"));
    EXPECT_EQ(helper.cleaned, batches.system);
    // The one value comes from the second run; the run without a helper reported no progress.
    EXPECT_EQ(progress, std::vector{1.0});
}

TEST_F(CleanRunTest, LooksAgainAtWhatMayHaveChanged) {
    // This file can be read as a property list again, so it no longer belongs among the broken
    // ones. The next one still does.
    home.write("Library/Preferences/org.example.mended.plist", "<plist><dict/></plist>");
    home.write("Library/Preferences/org.example.broken.plist", "no preferences");
    const std::string root = "Library/Preferences";
    const CleanBatches batches{
        .brokenPlists = {request(root + "/org.example.mended.plist", root),
                         request(root + "/org.example.broken.plist", root)},
        .sessions = {request("0123456789ab", "")},
    };
    const LogRecorder log;
    // The mended file comes first in the batch but last among the plists here, as outcomes of
    // skipped items follow those of the deletion.
    EXPECT_THAT(run(batches, nullptr), ElementsAre(root + "/org.example.broken.plist: DELETED",
                                                   root + "/org.example.mended.plist: SKIPPED (changed since scan)",
                                                   "0123456789ab: SKIPPED (Claude Code is running)"));
    EXPECT_TRUE(home.has(root + "/org.example.mended.plist"));

    auto lines = log.lines();
    std::erase_if(lines,
                  [](const std::string& line) { return !line.contains(" skipped, ") && !line.contains("start"); });
    // Of the two plists one is skipped beforehand, so that deletion starts with 1 item. The only
    // session is skipped as well, which leaves 0 for its deletion.
    EXPECT_THAT(lines, ElementsAre(HasSubstr("Delete start: items=0 "), HasSubstr("org.example.mended.plist skipped"),
                                   HasSubstr("Delete start: items=1 "), HasSubstr("0123456789ab skipped"),
                                   HasSubstr("Delete start: items=0 ")));
}

TEST_F(CleanRunTest, LeavesVersionsThatAreInUse) {
    const std::string root = ".local/versions";
    TestApp session(home, root + "/1.0", {});
    for (const std::string version : {"1.1", "1.2"})
        home.write(root + "/" + version, "x");
    // The versions meet three fates: 1.0 belongs to the running app, 1.1 is what the link ~/tool
    // points to, and nothing refers to 1.2.
    std::filesystem::create_symlink(home / (root + "/1.1"), home / "tool");
    CleanBatches batches;
    for (const std::string version : {"1.0", "1.1", "1.2"}) {
        batches.home.push_back(request(root + "/" + version, root));
        // The key is the URL of the request just added, so the request has to be pushed first.
        batches.versions[batches.home.back().url] = {{.id = "tool", .keepLinks = {"~/tool"}}, "Tool"};
    }
    EXPECT_THAT(run(batches, nullptr),
                ElementsAre(root + "/1.0: SKIPPED (Tool is running)", root + "/1.1: SKIPPED (changed since scan)",
                            root + "/1.2: DELETED"));
    EXPECT_EQ(progress.back(), 1.0);
}

/// An item has left the Trash since the scan, and an attachment gets its name there.
TEST_F(CleanRunTest, NeverDeletesWhatItMovesToTheTrash) {
    home.write("Library/Mail Downloads/image001.png", "x");
    auto attachment = request("Library/Mail Downloads/image001.png", "Library/Mail Downloads");
    attachment.mode = DeletionMode::trash;
    // The attachment is listed first, yet the Trash has to be dealt with before it. In the other
    // order, the attachment would lie under the path of the second request and be deleted for
    // good.
    const CleanBatches batches{.home = {attachment, request(".Trash/image001.png", ".Trash")}};
    EXPECT_THAT(run(batches, nullptr), ElementsAre(".Trash/image001.png: SKIPPED (not found)",
                                                   "Library/Mail Downloads/image001.png: TRASHED"));
    EXPECT_TRUE(home.has(".Trash/image001.png"));
    EXPECT_EQ(progress.back(), 1.0);
}
