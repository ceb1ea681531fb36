/*
 * Checks the sentences that tell a person how a clean went. A helper turns a short list of paths
 * and results into a deletion report with matching findings, and cleanReport condenses both into
 * what the texts are made from. The tests then compare notices, the one-line summary, the notice
 * in the review and the confirmation before a clean.
 */
#include <CleanerUI/CleanTexts.h>

#include <Support/TempFolder.h>
#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;
using CleanTexts::Retry;

namespace {

/// What a clean reports about items below the home folder.
struct Outcome {
    // Relative to the home folder. The path "gone" is special: reportOf creates no file for it.
    std::string path;
    DeletionResult result;
};

CleanReport reportOf(const std::vector<Outcome>& outcomes) {
    // Has to live until cleanReport has returned, because the report depends on which items still
    // exist on the disk.
    TempFolder home;
    CleanupCategory category{.groups = {CleanupGroup{}}};
    DeletionReport report;
    for (const auto& [path, result] : outcomes) {
        // Each item counts as 1,000,000 bytes, so two skipped items read as 2 MB.
        const CleanupItem item{.path = home / path, .freedSpace = {.privateBytes = 1'000'000}, .freedBytes = 1'000'000};
        category.groups[0].items.push_back(item);
        if (path != "gone") home.write(path, "");
        report.outcomes.push_back({{.url = item.path}, result, {}});
    }
    const CleanupFindings findings({.categories = {category}}, std::make_shared<OwnerResolver>(OwnerTable()));
    return cleanReport(report, findings, home.path());
}

std::vector<std::string> noticeTexts(const CleanReport& report, Retry retry = Retry::scanAgain) {
    std::vector<std::string> texts;
    for (const auto& notice : CleanTexts::notices(report, retry))
        texts.push_back(notice.text);
    return texts;
}

} // namespace

TEST(CleanTexts, SayWhatWasLeftAndWhy) {
    const auto open = [](const char* app) { return DeletionResult(SkipReason::running(app)); };
    // The notices show this message without its trailing dots.
    const auto failed = [](int code) { return DeletionResult::failure(code, "No luck..."); };
    // One open app is named, while several are counted: Mail with one item and Notes with two make
    // 2 apps and 3 MB. Items that are gone are passed over in silence, but the same reasons count
    // as safety checks while the file exists. A single failure with code 13 adds the advice about
    // Finder. Of five failures three are spelled out, and 5 - 3 = 2 remain as "2 more"; there the
    // advice is left out, although one of them has code 13.
    const struct {
        std::vector<Outcome> outcomes;
        std::vector<std::string> notices;
        std::string summary;
    } cases[] = {
        {{{"a", DeletionResult::deleted}}, {}, "1 MB freed"},
        {{{"a", open("Mail")}, {"b", open("Mail")}},
         {"Mail is open. Quit it and scan again to clean 2 MB more."},
         "Zero kB freed · Mail is open, 2 MB skipped"},
        {{{"a", open("Mail")}, {"b", open("Notes")}, {"c", open("Notes")}},
         {"2 apps were open, so 3 MB was skipped. Quit them and scan again to clean it."},
         "Zero kB freed · 2 apps open, 3 MB skipped"},
        {{{"gone", SkipReason::notFound}, {"gone", SkipReason::changedSinceScan}}, {}, "Zero kB freed"},
        {{{"a", SkipReason::notFound}, {"b", SkipReason::changedSinceScan}, {"c", SkipReason::cancelled}},
         {"2 items were skipped by safety checks."},
         "Zero kB freed · 2 skipped by safety checks"},
        {{{".Trash/a", failed(13)}},
         {"~/.Trash/a could not be removed: No luck. Items owned by an administrator can be removed from Finder, which "
          "asks for your password."},
         "Zero kB freed · 1 could not be removed"},
        {{{"a", failed(2)}, {"b", failed(2)}, {"c", failed(2)}, {"d", failed(2)}, {"e", failed(13)}},
         {"5 items could not be removed: ~/a (No luck), ~/b (No luck), ~/c (No luck) and 2 more."},
         "Zero kB freed · 5 could not be removed"},
    };
    for (const auto& [outcomes, notices, summary] : cases) {
        const CleanReport report = reportOf(outcomes);
        EXPECT_EQ(noticeTexts(report), notices);
        EXPECT_EQ(CleanTexts::summary(report), summary);
        // A report has problems exactly when there is a notice to show, so the two must not drift
        // apart.
        EXPECT_EQ(report.hasProblems(), !notices.empty());
    }
}

TEST(CleanTexts, TheReviewNoticeEndsWithWhatItListsBelow) {
    auto report = reportOf(
        {{"a", SkipReason::running("Mail")}, {"b", SkipReason::running("Notes")}, {"c", SkipReason::running("Notes")}});
    // Set by hand, as reportOf builds reports of cleans that ran to their end.
    report.wasCancelled = true;
    // The retry changes the advice from scanning again to pressing Clean again.
    const auto notice = CleanTexts::reviewNotice(report, Retry::pressClean);
    EXPECT_EQ(notice.message, "Cleaning was stopped before it finished.\n\n2 apps were open, so 3 MB was skipped. "
                              "Quit them and press Clean again to clean it.");
    // The larger amount comes first, although Mail was reported before Notes.
    EXPECT_THAT(notice.rows, ElementsAre(ModuleNoticeRow{"Notes", "2 MB"}, ModuleNoticeRow{"Mail", "1 MB"}));
}

TEST(CleanTexts, TheConfirmationNamesWhatIsLostForGood) {
    // With nothing from the Trash and no critical names, the message stops after the sentence on
    // open apps.
    EXPECT_THAT(CleanTexts::confirmation(3, 1'000'000, false, {}).message, EndsWith("open apps are skipped."));
    const auto texts = CleanTexts::confirmation(3, 1'000'000, true, {"System Event Archive"});
    EXPECT_EQ(texts.title, "Clean 1 MB?");
    EXPECT_THAT(texts.message,
                HasSubstr("open apps are skipped. What you selected in the Trash is deleted permanently, "
                          "too, and can't be put back.\n\n"
                          "Critical: System Event Archive will be erased."));
}
