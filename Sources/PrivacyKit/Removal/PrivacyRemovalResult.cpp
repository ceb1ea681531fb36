/*
 * Condenses the outcomes of a deletion into one result, and puts that into words for the log.
 */
#include "PrivacyRemovalResult.h"

#include <algorithm>
#include <fmt/format.h>

namespace norvale {

static PrivacyRemovalFailure failureOf(const DeletionResult& problem) {
    if (problem.kind == DeletionResult::failed) return PrivacyRemovalFailure::notWritable;
    return problem.reason.kind == SkipReason::appRunning ? PrivacyRemovalFailure::appOpen
                                                         : PrivacyRemovalFailure::notAllowed;
}

PrivacyRemovalResult::PrivacyRemovalResult(const DeletionReport& report) {
    const auto isProblem = [](const DeletionOutcome& outcome) { return !outcome.result.isHandled(); };
    const auto first = std::ranges::find_if(report.outcomes, isProblem);
    // With no problem, or no outcomes at all, the default "removed" stands.
    if (first == report.outcomes.end()) return;
    left = static_cast<std::size_t>(std::ranges::count_if(report.outcomes, isProblem));
    kind = partly;
    // One problem among three outcomes stays partly(left=1). Three among three become a failure
    // with the reason of the first; the assignment replaces the whole result, so left is 0 again.
    if (left == report.outcomes.size()) *this = failureOf(first->result);
}

std::string PrivacyRemovalResult::logText() const {
    switch (kind) {
    case partly: return fmt::format("partly(left={})", left);
    case failed: return fmt::format("failed({})", mac::caseName(failure));
    case removed: break;
    }
    return "removed";
}

} // namespace norvale
