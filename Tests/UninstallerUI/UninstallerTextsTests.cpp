/*
 * Pins the exact wording of uninstall and restore results, using reports and plans that the tests
 * fill in by hand. Texts for one app, a whole report or a plan are compared as strings. Background
 * services, restored items and the Dock yield lists of lines with a tone, where order counts as
 * well. Several tests change one report or plan step by step, so an expectation depends on the
 * assignments above it.
 */
#include <UninstallerUI/SummaryLines.h>
#include <UninstallerUI/UninstallerTexts.h>

#include <gmock/gmock.h>

namespace norvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum SummaryLine::Tone;

// Skip reasons and failures convert to DeletionResult on the way in, so one helper serves them
// all.
DeletionOutcome outcome(const DeletionResult& result) { return {{}, result, {}}; }

TEST(UninstallerTexts, SayWhatBecameOfAnApp) {
    const auto moved = outcome(DeletionResult::trashed), skipped = outcome(SkipReason::notFound);
    struct {
        AppUninstallOutcome app;
        // Turns "Moved to Trash" into "Would move to Trash" and "removed" into "would be removed".
        bool dryRun;
        std::string line;
    } cases[] = {
        {{.bundle = moved, .items = {moved, moved}}, false, "Moved to Trash with 2 related files"},
        {{.bundle = moved, .items = {moved, skipped}, .openAtLoginRemoved = {"/Applications/Mail.app"}},
         false,
         "Moved to Trash with 1 related file, 1 skipped; removed from Open at Login"},
        {{.bundle = outcome(DeletionResult::wouldDelete), .openAtLoginRemoved = {"/Applications/Mail.app"}},
         true,
         "Would move to Trash with 0 related files; would be removed from Open at Login"},
        {{.bundle = outcome(SkipReason::requiresAdmin), .items = {moved, skipped}, .keptBundle = true},
         false,
         "Moved 1 related file to Trash, 1 skipped. You move the app to the Trash in Finder."},
        {{.bundle = outcome(SkipReason::running("Mail"))},
         false,
         "Not removed: Mail is running. Its files were left untouched."},
        {{.bundle = outcome(DeletionResult::failure(0, "helper not available"))},
         false,
         "Not removed: helper not available. Its files were left untouched."},
    };
    // Moved and skipped items are counted apart: {moved, skipped} gives "1 related file, 1
    // skipped", and zero takes the plural. With keptBundle a skipped bundle no longer reads as
    // "Not removed", since related files were still moved.
    for (const auto& [app, dryRun, line] : cases)
        EXPECT_EQ(outcomeLine(app, dryRun), line);
}

// The title follows a precedence, shown by adding to one report: a dry run beats anything moved,
// which beats work left for Finder, which beats nothing moved.
TEST(UninstallerTexts, NeverCallAFailureASuccess) {
    UninstallReport report{.apps = {{.bundle = outcome(SkipReason::cancelled)}}};
    EXPECT_EQ(UninstallerTexts::resultTitle(report), "Nothing Was Moved");
    report.finderURLs = {"/Applications/A.app"};
    EXPECT_EQ(UninstallerTexts::resultTitle(report), "Finish in Finder");
    // One trashed shared item is enough, although the app was cancelled and finderURLs is still
    // set.
    report.shared = {{outcome(DeletionResult::trashed), {}}};
    EXPECT_EQ(UninstallerTexts::resultTitle(report), "Moved to Trash");
    report.dryRun = true;
    EXPECT_EQ(UninstallerTexts::resultTitle(report), "Dry Run Finished");

    LeftoverReport leftovers{.outcomes = {outcome(SkipReason::notFound)}};
    EXPECT_EQ(UninstallerTexts::resultTitle(leftovers), "Nothing Was Moved");
    leftovers.outcomes = {outcome(DeletionResult::trashed)};
    EXPECT_EQ(UninstallerTexts::resultTitle(leftovers), "Moved to Trash");
}

TEST(UninstallerTexts, NameFilesAndReasons) {
    EXPECT_EQ(fileNameList({"/a", "/b/c", "/d"}), "a, c, d");
    // Three names are written out and the fourth becomes a count, 4 - 3 = 1.
    EXPECT_EQ(fileNameList({"/a", "/b", "/c", "/d"}), "a, b, c and 1 more");
    EXPECT_EQ(abbreviatedPath("/Users/ann", "/Users/ann/"), "~");
    EXPECT_EQ(abbreviatedPath("/Users/ann/Library", "/Users/ann"), "~/Library");
    // The home folder must match as whole path components, or this would become "~a".
    EXPECT_EQ(abbreviatedPath("/Users/anna", "/Users/ann"), "/Users/anna");
    EXPECT_EQ(UninstallerTexts::matchReason("name"), "Matched by name");
    EXPECT_EQ(UninstallerTexts::matchReason("bundle ID com.a"), "Matched by bundle ID com.a");
    EXPECT_EQ(UninstallerTexts::matchReason("installed by package"), "Matched by installed by package");

    // The sizes differ so that a sum shows which requests went into it: 7 + 2 = 9 leaves out the
    // 100 of the system item.
    UninstallPlan plan{.jobs = {{.bundleRequest = {.expectedBytes = 7},
                                 .itemRequests = {{.expectedBytes = 2}},
                                 .systemItemRequests = {{.expectedBytes = 100}}}}};
    EXPECT_EQ(UninstallerTexts::confirmationTitle(plan), "Move 1 app to the Trash?");
    EXPECT_EQ(UninstallerTexts::jobBytes(plan.jobs[0]), 9);
    // A kept bundle takes its 7 bytes out of the sum, leaving 2, and the title then speaks of the
    // app's files.
    plan.jobs[0].keepsBundle = true;
    EXPECT_EQ(UninstallerTexts::confirmationTitle(plan), "Move the files of 1 app to the Trash?");
    EXPECT_EQ(UninstallerTexts::jobDetail(plan.jobs[0]), "1 related file · you move the app in Finder");
    EXPECT_EQ(UninstallerTexts::jobBytes(plan.jobs[0]), 2);
}

TEST(SummaryLines, CountServicesThatStayStopped) {
    using Result = LaunchdActionResult;
    const LaunchdService user, system{.scope = LaunchdService::Scope::system};
    // No line results from a service that was unchanged, nor from one whose second result is done
    // as well.
    EXPECT_THAT(serviceLines({{user, Result::unchanged()}, {user, Result::done(), Result::done()}}), IsEmpty());
    EXPECT_THAT(serviceLines({{user, Result::done()}, {user, Result::refused("why")}}),
                ElementsAre(SummaryLine{"Stopped 1 background service."},
                            SummaryLine{"1 background service couldn't be stopped and keeps running until you log out "
                                        "or restart your Mac.",
                                        attention}));
    // A system service outlasts a logout, so its text names a restart alone.
    EXPECT_THAT(serviceLines({{system, Result::failed("why")}}),
                ElementsAre(SummaryLine{"1 background service couldn't be stopped and keeps running until you restart "
                                        "your Mac.",
                                        attention}));
}

TEST(SummaryLines, SayWhatCameBack) {
    RestoreReport report{.restored = {{}, {}}, .failed = {{}}, .bundlesKept = 1, .dockAdded = {"A", "B"}};
    EXPECT_THAT(restoreLines(report),
                ElementsAre(SummaryLine{"Put back 2 items to their original places.", title},
                            SummaryLine{"1 item couldn't be put back; 1 app was left in the Trash with it.", attention},
                            SummaryLine{"Added A, B back to the Dock."}));
    // Five entries don't get a line each: the whole list, title included, has four.
    report.blocked.assign(5, {RestoreBlock::notInTrash, "a"});
    EXPECT_EQ(restoreLines(report).size(), 4u) << "three reasons are enough";
    EXPECT_THAT(dockLines({}, {"A", "B"}),
                ElementsAre(SummaryLine{"A, B are still in the Dock. Control-click the icon and choose Options > "
                                        "Remove from Dock.",
                                        attention}));
}

} // namespace
} // namespace norvale
