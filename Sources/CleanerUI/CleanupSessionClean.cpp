/*
 * Removes the selected items and brings the session up to date. The selected paths are sorted into
 * batches on a worker and handed to a CleanRun; its report then yields the texts for the user and
 * the findings without what is gone. The flow ends in the review if it began there and something
 * is left, otherwise on the done screen.
 */
#include "CleanupSession.h"

#include <CleanupEngine/Log.h>
#include <Text/Lists.h>

#include <fmt/format.h>

#include "CleanRun.h"
#include "FreedOnWorker.h"

namespace norvale {
namespace {

void logStart(const CleanBatches& batches, std::int64_t bytes) {
    Log::cleanup.info(fmt::format("Cleaner clean start: items={} brokenPlists={} sessionItems={} systemItems={} "
                                  "bytes={}",
                                  batches.home.size(), batches.brokenPlists.size(), batches.sessions.size(),
                                  batches.system.size(), bytes));
}

void logNotice(const ModuleNoticeText& notice) {
    std::vector<std::string> apps;
    for (const ModuleNoticeRow& row : notice.rows)
        apps.push_back(row.title + " " + row.detail);
    std::string message = notice.message;
    // Puts the message on one log line: "A\n\nB" becomes "A | B". Searching on from the same spot
    // is fine, as the new text has no line break.
    for (auto gap = message.find("\n\n"); gap != message.npos; gap = message.find("\n\n", gap))
        message.replace(gap, 2, " | ");
    Log::cleanup.info(fmt::format("Cleaner: clean notice shown: {} apps=[{}]", message, mac::joinedTexts(apps, ", ")));
}

} // namespace

void CleanupSession::clean() {
    // Does nothing while a scan or clean runs, or when nothing is selected.
    if (isBusy() || selection().count() == 0) return;
    showsCleanSummary_ = false;
    showsCleanNotice = false;
    // The phase is read here because runClean() overwrites it with cleaning at once.
    task_ = mac::start(runClean(phase() == Phase::review));
}

mac::Task<> CleanupSession::runClean(bool returnsToReview) {
    phase_ = Phase::cleaning;
    cleanProgress_ = 0;

    // Keeps the old findings alive through the whole clean. The selection's numbers refer to them,
    // also after findings_ has been replaced.
    const auto before = findings();
    auto batches =
        co_await mac::onWorker([&] { return CleanBatches::of(before->result(), before->paths(selection())); });
    logStart(batches, selectedTotalBytes());
    CleanRun run(access.homeDirectory, systemCleaner, [this](double progress) { cleanProgress_.setSoon(progress); });
    const DeletionReport report = co_await run.run(std::move(batches));

    CleanReport told;
    std::shared_ptr<const CleanupFindings> rest;
    // The worker fills only these two locals; the observed fields are set after the await.
    co_await mac::onWorker([&] {
        told = cleanReport(report, *before, access.homeDirectory);
        rest = freedOnWorker(before->removing(gonePaths(report)));
    });
    // Must be worked out while selection() still has the numbers of `before`. Selected items that
    // weren't removed stay selected, so another clean can try them again.
    selection_ = rest->keptSelection(*before, selection());
    findings_ = rest;
    report_ = told;

    const auto gain = report.freedBytes();
    Log::cleanup.info(fmt::format("Cleaner clean done: removed={} freed={} measured={} estimate={} returnTo={} "
                                  "remainingSelected={}",
                                  told.removedCount, told.freedBytes, gain ? std::to_string(*gain) : "none",
                                  told.estimatedBytes, returnsToReview ? "review" : "doneScreen", selection().count()));
    if (returnsToReview && !rest->categories().empty())
        returnToReview();
    else
        phase_ = Phase::done;
}

// Expects the new findings_ and report_ to be in place, and at least one category to be left.
void CleanupSession::returnToReview() {
    if (const ReviewCategory* category = findings()->category(reviewCategoryID())) {
        reviewOwners_ = norvale::reviewOwners(*findings(), category->sections);
        // Stays with the owner that was open if it still has items here, otherwise goes to the
        // first one.
        if (std::ranges::find(reviewOwners(), reviewOwnerID.get(), &ReviewOwner::id) == reviewOwners().end())
            reviewOwnerID = reviewOwners().empty() ? std::nullopt : std::optional(reviewOwners().front().id);
    } else {
        // The category is gone, so another one opens, and its safe items replace the selection
        // kept from the clean.
        selectReviewCategory("");
    }
    showsCleanSummary_ = true;
    showsCleanNotice = report()->hasProblems();
    if (showsCleanNotice) logNotice(CleanTexts::reviewNotice(*report(), CleanTexts::Retry::pressClean));
    phase_ = Phase::review;
}

void CleanupSession::closeDone() {
    // With nothing left to show, the session starts over; otherwise the results show the remaining
    // items.
    if (findings()->categories().empty())
        reset();
    else
        phase_ = Phase::results;
}

} // namespace norvale
