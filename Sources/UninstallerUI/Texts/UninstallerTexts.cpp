/*
 * Chooses the sentences that depend on the state of the scan, a plan or a report. Most functions
 * test the special cases first and fall through to the common sentence, so the order of the tests
 * decides which text wins. They only read what they are given and keep no state. Whole sentences
 * are passed to localized() with placeholders, and variants such as a dry run have a sentence of
 * their own, because word order differs between languages.
 */
#include "UninstallerTexts.h"

#include "UninstallerSession.h"

#include <CommonUI/ByteText.h>
#include <Files/Path.h>
#include <SafeDelete/HomePaths.h>
#include <SafeDelete/PathRules.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {
namespace {

using mac::localized;

bool isHandled(const DeletionOutcome& outcome) { return outcome.result.isHandled(); }

using Step = AppScan::Step;

std::string leftoverStatus(const AppScan& scan) {
    if (!scan.filesReady()) return localized("Looking for leftovers…");
    const AppFindings& findings = scan.findings();
    const auto count = findings.leftovers.size();
    // While sizes are still being measured the sum would be too low, so the progress stands in its
    // place.
    if (scan.step() == Step::measuringLeftovers)
        return localized("%lld leftovers · measuring %lld of %lld…", count, scan.progress().done,
                         scan.progress().total);
    std::int64_t bytes = 0;
    for (const LeftoverGroup& group : findings.leftovers)
        bytes += findings.groupBytes(group);
    return localized("%lld leftovers · %@", count, ByteText::string(bytes));
}

std::string appStatus(const AppScan& scan, std::int64_t totalBytes) {
    const auto count = scan.findings().apps.size();
    const auto& [done, total] = scan.progress();
    switch (scan.step()) {
    case Step::sizing: return localized("%lld apps · calculating sizes %lld of %lld…", count, done, total);
    case Step::analyzing:
        // Without a total there is no "x of y" to show yet, so the text names the step alone.
        if (total < 1) return localized("%lld apps · finding related files…", count);
        return localized("%lld apps · measuring related files %lld of %lld…", count, done, total);
    case Step::measuringLeftovers: return localized("%lld apps · measuring leftovers…", count);
    // These steps have no progress text and show the total size. They are listed instead of a
    // default, so that the compiler can warn about a step added later.
    case Step::idle:
    case Step::listing:
    case Step::finished: break;
    }
    return localized("%lld apps · %@", count, ByteText::string(totalBytes));
}

} // namespace

std::string UninstallerTexts::status(const UninstallerSession& session) {
    // Comes before the mode is looked at, since both modes build on the list of apps.
    if (!session.scan.appsReady()) return localized("Searching Applications folders…");
    return session.mode == UninstallerMode::leftovers ? leftoverStatus(session.scan)
                                                      : appStatus(session.scan, session.lists.totalAppBytes);
}

std::string UninstallerTexts::finderStep() {
    return localized("Norvale can't move this file. After uninstalling, you move it to the Trash in Finder.");
}

std::string UninstallerTexts::choiceHelp(const RelatedItem& item, const AppChoices& choices) {
    if (choices.isLeftForFinder(item)) return finderStep();
    const auto lock = choices.lock(item);
    return lock ? lock->explanation() : localized("Remove this file together with the app");
}

std::string UninstallerTexts::matchReason(std::string_view reason) {
    if (reason == "name") return localized("Matched by name");
    // Must come before the prefixes: "launchd program inside " would match it as well and take
    // "app" for a name.
    if (reason == "launchd program inside app") return localized("Matched by launchd program inside app");
    // Each is a phrase of its own, so that it can be translated as a whole.
    constexpr std::pair<std::string_view, std::string_view> phrases[] = {
        {"bundle ID ", "Matched by bundle ID %@"},
        {"app group ", "Matched by app group %@"},
        {"crash report of ", "Matched by crash report of %@"},
        {"plugin ", "Matched by plugin %@"},
        {"launchd associated ", "Matched by launchd associated %@"},
        {"launchd program inside ", "Matched by launchd program inside %@"},
    };
    // The rest after the prefix fills the placeholder: "plugin com.example.x" becomes "Matched by
    // plugin com.example.x". No prefix here begins with another, so their order doesn't matter. An
    // unknown reason falls through to the general phrase.
    for (const auto& [start, phrase] : phrases)
        if (reason.starts_with(start)) return localized(phrase, reason.substr(start.size()));
    return localized("Matched by %@", reason);
}

std::string UninstallerTexts::appSubtitle(const InstalledApp& app) {
    std::vector<std::string> parts;
    if (app.version) parts.push_back(localized("Version %@", *app.version));
    parts.push_back(displayName(app.source));
    return mac::joinedTexts(parts, " · ");
}

std::string UninstallerTexts::confirmationTitle(const UninstallPlan& plan) {
    // all_of is true for an empty list, hence the test for jobs. One app whose bundle goes is
    // enough for the title that speaks of moving apps.
    bool keepsAll = !plan.jobs.empty() && std::ranges::all_of(plan.jobs, &UninstallJob::keepsBundle);
    return localized(keepsAll ? "Move the files of %lld apps to the Trash?" : "Move %lld apps to the Trash?",
                     plan.jobs.size());
}

std::string UninstallerTexts::jobDetail(const UninstallJob& job) {
    return localized(job.keepsBundle ? "%lld related files · you move the app in Finder" : "App and %lld related files",
                     job.itemRequests.size());
}

// Counts what this job moves: a bundle of 100 bytes with files of 20 and 5 gives 125, or 25 if the
// bundle is kept for Finder.
std::int64_t UninstallerTexts::jobBytes(const UninstallJob& job) {
    std::int64_t bytes = job.keepsBundle ? 0 : job.bundleRequest.expectedBytes;
    for (const DeletionRequest& request : job.itemRequests)
        bytes += request.expectedBytes;
    return bytes;
}

// A dry run is named first, whatever its outcomes say. Then a single handled outcome is enough for
// "Moved to Trash", even if others failed or wait for Finder; that work makes the title only if
// nothing was moved.
std::string UninstallerTexts::resultTitle(const UninstallReport& report) {
    if (report.dryRun) return localized("Dry Run Finished");
    if (std::ranges::any_of(report.allOutcomes(), isHandled)) return localized("Moved to Trash");
    return report.finderURLs.empty() ? localized("Nothing Was Moved") : localized("Finish in Finder");
}

std::string UninstallerTexts::resultTitle(const LeftoverReport& report) {
    if (report.dryRun) return localized("Dry Run Finished");
    if (report.handledCount() > 0) return localized("Moved to Trash");
    return report.finderURLs.empty() ? localized("Nothing Was Moved") : localized("Finish in Finder");
}

std::string UninstallerTexts::historyTitle(const UninstallRecord& record) {
    // A record that doesn't say what it holds is read as one of apps.
    return record.isLeftovers.value_or(false) ? localized("Leftovers: %@", record.names()) : record.names();
}

std::string outcomeLine(const AppUninstallOutcome& outcome, bool dryRun) {
    // Items that weren't handled count as skipped, whatever the cause: of five items with three
    // handled, the line says 3 and "2 skipped".
    auto moved = std::ranges::count_if(outcome.items, isHandled);
    auto skipped = static_cast<std::int64_t>(outcome.items.size()) - moved;
    std::string rest = skipped > 0 ? ", " + localized("%lld skipped", skipped) : "";
    // A kept bundle is dealt with before the bundle's result is read, since the app was left for
    // the user and would otherwise be reported as not removed.
    if (outcome.keptBundle)
        return localized(dryRun ? "Would move %lld related files to Trash" : "Moved %lld related files to Trash",
                         moved) +
               rest + ". " + localized("You move the app to the Trash in Finder.");

    const DeletionResult& result = outcome.bundle.result;
    // The app itself didn't go, so the counts of its files are dropped and only the reason is
    // told. A skipped bundle has a reason to localize, any other result brings its message.
    if (!result.isHandled())
        return localized("Not removed: %@. Its files were left untouched.",
                         result.kind == DeletionResult::skipped ? result.reason.localizedText() : result.message);
    std::string line =
        localized(dryRun ? "Would move to Trash with %lld related files" : "Moved to Trash with %lld related files",
                  moved) +
        rest;
    if (outcome.openAtLoginRemoved.empty()) return line;
    return line + "; " +
           (dryRun ? localized("would be removed from Open at Login") : localized("removed from Open at Login"));
}

std::string abbreviatedPath(const std::string& path, const std::string& home) {
    // The home folder itself becomes "~"; displayPath handles everything else.
    return path == standardizedPath(home) ? "~" : displayPath(path, home);
}

// Names the first three and counts the rest: five paths give three names "and 2 more", exactly
// three give no count.
std::string fileNameList(const std::vector<std::string>& paths) {
    constexpr std::size_t most = 3;
    std::vector<std::string> names;
    for (std::size_t i = 0; i < std::min(paths.size(), most); ++i)
        names.push_back(mac::lastComponent(paths[i]));
    auto text = mac::joinedTexts(names, ", ");
    return paths.size() > most ? text + " " + localized("and %lld more", paths.size() - most) : text;
}

} // namespace norvale
