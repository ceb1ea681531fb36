/*
 * Turns counts and sizes into the localized sentences that the cleaner shows before and after a
 * clean. For the time after, `notices` makes one notice for each reason why something was left,
 * and `reviewNotice` folds these into a single dialog, while `summary` reads the report by itself
 * and makes one line. The helpers that word open apps and failures expect at least one entry,
 * which `notices` checks before it calls them. Nothing here keeps state or changes the report.
 */
#include "CleanTexts.h"

#include <CommonUI/ByteText.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

namespace norvale {

using mac::localized;

namespace {

std::string size(std::int64_t bytes) { return ByteText::string(bytes); }

// A single app is named with its own bytes. From two on, the sentence gives the count and the
// report's total, and the names move to the rows from `openAppRows`.
std::string openAppsText(const CleanReport& report, CleanTexts::Retry retry) {
    const bool scansAgain = retry == CleanTexts::Retry::scanAgain;
    const auto& apps = report.skippedApps;
    if (apps.size() == 1)
        return localized(scansAgain ? "%@ is open. Quit it and scan again to clean %@ more."
                                    : "%@ is open. Quit it and press Clean again to clean %@ more.",
                         apps[0].name, size(apps[0].bytes));
    return localized(scansAgain
                         ? "%lld apps were open, so %@ was skipped. Quit them and scan again to clean it."
                         : "%lld apps were open, so %@ was skipped. Quit them and press Clean again to clean it.",
                     apps.size(), size(report.skippedAppBytes));
}

// Stays empty for a single app, because the sentence already has its name and size.
std::vector<ModuleNoticeRow> openAppRows(const CleanReport& report) {
    std::vector<ModuleNoticeRow> rows;
    if (report.skippedApps.size() > 1)
        for (const auto& app : report.skippedApps)
            rows.push_back({app.name, size(app.bytes)});
    return rows;
}

// One failure gets a sentence of its own; more are counted, and the first three are named with
// their reasons. Five failures give the count 5, three names and "and 2 more"; with exactly three,
// that ending is empty.
std::string failureText(const std::vector<CleanReport::Failure>& failures) {
    constexpr std::size_t namedCount = 3;
    std::string text;
    if (failures.size() == 1) {
        text = localized("%@ could not be removed: %@.", failures[0].place, failures[0].reason);
    } else {
        std::vector<std::string> named;
        for (const auto& failure : failures | std::views::take(namedCount))
            named.push_back(localized("%@ (%@)", failure.place, failure.reason));
        // Carries its own leading space because the format puts it right behind the names. The
        // subtraction is unsigned, so it must stay behind the check for more than three.
        const std::string rest =
            failures.size() > namedCount ? " " + localized("and %lld more", failures.size() - namedCount) : "";
        text =
            localized("%lld items could not be removed: %@%@.", failures.size(), mac::joinedTexts(named, ", "), rest);
    }
    // Both conditions must hold for the same failure, and failures beyond the three named ones
    // count as well. The prefix matches only places written with a tilde; a full path would not
    // bring up the hint.
    const bool helpsInFinder = std::ranges::any_of(failures, [](const CleanReport::Failure& failure) {
        return failure.needsAdministrator && failure.place.starts_with("~/.Trash/");
    });
    if (!helpsInFinder) return text;
    return text + " " +
           localized("Items owned by an administrator can be removed from Finder, which asks for your password.");
}

} // namespace

// The Trash sentence continues the first paragraph, while critical titles start a new one. `bytes`
// appears only in the title and `itemCount` only in the message.
ConfirmationTexts CleanTexts::confirmation(std::size_t itemCount, std::int64_t bytes, bool selectsTrash,
                                           const std::vector<std::string>& criticalTitles) {
    std::string message = localized("%lld selected items will be removed. Caches and logs are deleted permanently, "
                                    "archives are moved to the Trash. Items used by open apps are skipped.",
                                    itemCount);
    if (selectsTrash)
        message +=
            " " + localized("What you selected in the Trash is deleted permanently, too, and can't be put back.");
    if (!criticalTitles.empty())
        message += "\n\n" + localized("Critical: %@ will be erased. Past system events can no longer be looked up.",
                                      mac::joinedTexts(criticalTitles, ", "));
    return {localized("Clean %@?", size(bytes)), std::move(message), localized("Clean")};
}

// The order is fixed: open apps, safety checks, failures, cancel. A reason that does not apply
// adds nothing, so an empty list means that there is nothing to explain. Only the first can have
// rows, and only with two or more apps.
std::vector<CleanTexts::Notice> CleanTexts::notices(const CleanReport& report, Retry retry) {
    std::vector<Notice> notices;
    if (!report.skippedApps.empty()) notices.push_back({"app.badge", openAppsText(report, retry), openAppRows(report)});
    if (report.safetySkipCount > 0)
        notices.push_back(
            {"shield", localized("%lld items were skipped by safety checks.", report.safetySkipCount), {}});
    if (!report.failures.empty()) notices.push_back({"exclamationmark.triangle", failureText(report.failures), {}});
    if (report.wasCancelled)
        notices.push_back({"stop.circle", localized("Cleaning was stopped before it finished."), {}});
    return notices;
}

ModuleNoticeText CleanTexts::reviewNotice(const CleanReport& report, Retry retry) {
    auto all = notices(report, retry);
    // The rows stand below the message, next to the sentence that they belong to.
    std::ranges::stable_partition(all, [](const Notice& notice) { return notice.rows.empty(); });
    ModuleNoticeText text{localized("Some items were not cleaned")};
    std::vector<std::string> sentences;
    // With two open apps and one failure, the failure's sentence now comes first and the one about
    // the apps last, right above its rows. The rows can be moved out because `all` belongs to this
    // call.
    for (Notice& notice : all) {
        sentences.push_back(notice.text);
        std::ranges::move(notice.rows, std::back_inserter(text.rows));
    }
    text.message = mac::joinedTexts(sentences, "\n\n");
    return text;
}

// The freed size is there even at zero; the rest follows in the order of `notices`, in shorter
// words. One line has no room for rows, so several apps appear as a count and a total.
std::string CleanTexts::summary(const CleanReport& report) {
    std::vector<std::string> parts{localized("%@ freed", size(report.freedBytes))};
    const auto& apps = report.skippedApps;
    if (apps.size() == 1) parts.push_back(localized("%@ is open, %@ skipped", apps[0].name, size(apps[0].bytes)));
    if (apps.size() > 1)
        parts.push_back(localized("%lld apps open, %@ skipped", apps.size(), size(report.skippedAppBytes)));
    if (report.safetySkipCount > 0) parts.push_back(localized("%lld skipped by safety checks", report.safetySkipCount));
    if (!report.failures.empty()) parts.push_back(localized("%lld could not be removed", report.failures.size()));
    if (report.wasCancelled) parts.push_back(localized("stopped before it finished"));
    return mac::joinedTexts(parts, " · ");
}

} // namespace norvale
