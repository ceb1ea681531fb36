/*
 * Turns the results of an uninstall or a restore into short lines with a tone that tells how to
 * show them. Each function starts with an empty or a titled list and adds a line only for what
 * happened, so an empty result means there is nothing to say. Lines without a tone are quiet;
 * attention marks what the user still has to do or what failed.
 */
#include "SummaryLines.h"

#include <Text/Lists.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {
namespace {

using mac::localized;
using Kind = LaunchdActionResult::Kind;
using enum SummaryLine::Tone;

bool isFailure(const LaunchdActionResult& result) {
    return result.kind == Kind::refused || result.kind == Kind::failed;
}

// A stop that worked counts only if the service wasn't started again or the restart failed. One
// that was stopped and restarted well shows up in neither line of serviceLines().
bool staysStopped(const ServiceStopOutcome& outcome) {
    return outcome.result.kind == Kind::done && (!outcome.restart || isFailure(*outcome.restart));
}

} // namespace

SummaryLines serviceLines(const std::vector<ServiceStopOutcome>& outcomes) {
    SummaryLines lines;
    auto stopped = std::ranges::count_if(outcomes, staysStopped);
    if (stopped > 0) lines.push_back({localized("Stopped %lld background services.", stopped)});

    auto failed = std::ranges::count_if(outcomes, isFailure, &ServiceStopOutcome::result);
    // Logging out ends a user's services but not those of the system. So one failed system service
    // among three failures is enough to drop "log out" from the advice for all three.
    bool isSystem = std::ranges::any_of(outcomes, [](const ServiceStopOutcome& outcome) {
        return isFailure(outcome.result) && outcome.service.scope == LaunchdService::Scope::system;
    });
    if (failed > 0)
        lines.push_back({localized(isSystem ? "%lld background services couldn't be stopped and keep running until you "
                                              "restart your Mac."
                                            : "%lld background services couldn't be stopped and keep running until you "
                                              "log out or restart your Mac.",
                                   failed),
                         attention});
    return lines;
}

SummaryLines dockLines(const std::vector<std::string>& removed, const std::vector<std::string>& left) {
    SummaryLines lines;
    if (!removed.empty()) lines.push_back({localized("Removed %@ from the Dock.", mac::joinedTexts(removed, ", "))});
    if (!left.empty())
        lines.push_back(
            {localized(left.size() == 1 ? "%@ is still in the Dock. Control-click the icon and choose Options > Remove "
                                          "from Dock."
                                        : "%@ are still in the Dock. Control-click the icon and choose Options > "
                                          "Remove from Dock.",
                       mac::joinedTexts(left, ", ")),
             attention});
    return lines;
}

std::string replacedText(const RestoreReport& report) {
    return localized("macOS had re-created %lld of them after the uninstall; those new copies were moved to the Trash.",
                     report.replaced);
}

// If anything blocked the restore, the reasons are the whole answer and the counts below are
// skipped. Otherwise the title with the number of items comes first.
SummaryLines restoreLines(const RestoreReport& report) {
    constexpr std::size_t mostReasons = 3;
    if (!report.blocked.empty()) {
        SummaryLines lines{{localized("Nothing was put back:"), title}};
        // Shows at most three reasons; with five blocked items the list has four lines, title
        // included, and the other two aren't mentioned.
        for (std::size_t i = 0; i < std::min(report.blocked.size(), mostReasons); ++i)
            lines.push_back({report.blocked[i].message()});
        return lines;
    }
    SummaryLines lines{{localized("Put back %lld items to their original places.", report.restored.size()), title}};
    // Has to follow the title directly, as its "of them" means the items counted there.
    if (report.replaced > 0) lines.push_back({replacedText(report)});
    if (!report.failed.empty())
        lines.push_back({report.bundlesKept == 0
                             ? localized("%lld items couldn't be put back.", report.failed.size())
                             : localized("%lld items couldn't be put back; %lld apps were left in the Trash with them.",
                                         report.failed.size(), report.bundlesKept),
                         attention});
    if (!report.openAtLoginAdded.empty())
        lines.push_back(
            {localized("Added %@ back to Open at Login.", mac::joinedTexts(report.openAtLoginAdded, ", "))});
    if (!report.dockAdded.empty())
        lines.push_back({localized("Added %@ back to the Dock.", mac::joinedTexts(report.dockAdded, ", "))});
    return lines;
}

} // namespace norvale
