/*
 * Builds a scan from Safari, the profiles of Chrome and the system's recent items, in that order.
 * scan asks once which apps are running, then has the places read one after the other and measures
 * the time. Failures become readings, so a place that can't be read still shows up; Chrome is left
 * out when its "Local State" doesn't exist. The log is written last, from the finished result.
 */
#include "PrivacyScanner.h"

#include "ChromiumProfile.h"
#include "Log.h"
#include "SharedRecentItems.h"
#include "TraceReader.h"

#include <Data/Json.h>
#include <Files/Path.h>
#include <Services/RunningApplications.h>
#include <Tasks/ContinuousClock.h>

#include <algorithm>
#include <fmt/format.h>
#include <iterator>
#include <set>

namespace norvale {
namespace {

struct ChromiumBrowser {
    std::string name, bundleID;
    std::string dataFolder; ///< in the home folder
};

const std::string safariID = "com.apple.Safari";
const ChromiumBrowser chrome{"Google Chrome", "com.google.Chrome", "Library/Application Support/Google/Chrome"};

// Apps without a bundle identifier are left out, as there is nothing to match them by.
std::set<std::string> runningBundleIDs() {
    std::set<std::string> identifiers;
    for (const auto& app : mac::runningApplications())
        if (app.bundleIdentifier) identifiers.insert(*app.bundleIdentifier);
    return identifiers;
}

PrivacySource safariSource(const PrivacyScanner& scanner, bool isOpen) {
    using enum PrivacyTraceKind;
    PrivacySource source{.id = safariID, .bundleID = safariID, .name = "Safari", .isRunning = isOpen};
    // Without the access, six kinds are reported as unavailable. removableKinds stays empty either
    // way, so PrivacySource::lock finds a reason against removing any of them.
    if (scanner.hasFullDiskAccess)
        source.traces = TraceReader::safariTraces(scanner.home);
    else
        for (auto kind : {history, searches, downloads, cookies, recentTabs, siteData})
            source.traces.push_back({kind, TraceReading::unavailable(TraceFailure::noAccess)});
    return source;
}

// Stands for the whole browser when its profiles can't be listed. The failure needs a trace to sit
// in, and history carries it; no folder is set and nothing is removable.
PrivacySource unreadableSource(const TraceReading& reading, const ChromiumBrowser& browser, bool isOpen) {
    return {.id = browser.bundleID + "/unreadable",
            .bundleID = browser.bundleID,
            .name = browser.name,
            .isRunning = isOpen,
            .historySync = TraceSync::unknown,
            .formSync = TraceSync::unknown,
            .traces = {{PrivacyTraceKind::history, reading}}};
}

// The ID ends in the folder's name, not in the name Chrome shows, so it stays the same when a
// profile is renamed. The databases are read here, which makes this the slow step.
PrivacySource profileSource(const ChromiumProfile& profile, const ChromiumBrowser& browser, bool isOpen) {
    return {.id = browser.bundleID + "/" + mac::lastComponent(profile.folder),
            .bundleID = browser.bundleID,
            .name = browser.name,
            .isRunning = isOpen,
            .historySync = profile.historySync,
            .formSync = profile.formSync,
            .folder = profile.folder,
            .removableKinds = ChromiumProfile::removableKinds,
            .traces = profile.countTraces()};
}

std::vector<PrivacySource> chromiumSources(const ChromiumBrowser& browser, const std::string& home, bool isOpen) {
    const auto dataFolder = mac::joined(home, browser.dataFolder), stateFile = mac::joined(dataFolder, "Local State");
    // probe answers only when something is wrong. A missing file means that there is no browser to
    // report; any other failure is shown as a source.
    if (auto failure = TraceReader::probe(stateFile)) {
        if (*failure == TraceReading::notFound()) return {};
        return {unreadableSource(*failure, browser, isOpen)};
    }
    const auto profiles = ChromiumProfile::discover(dataFolder, TraceReader::readJson(stateFile));
    // The file passed the probe, but holds no usable list of profiles.
    if (!profiles) return {unreadableSource(TraceReading::unavailable(TraceFailure::unknownFormat), browser, isOpen)};

    std::vector<PrivacySource> sources;
    for (const ChromiumProfile& profile : *profiles) {
        sources.push_back(profileSource(profile, browser, isOpen));
        // Goes by the profiles that were found, not by those listed: of three entries with two
        // folders missing, the one left gets no profile name.
        if (profiles->size() > 1) sources.back().profileName = profile.name;
    }
    return sources;
}

void logScan(const PrivacyScan& scan) {
    Log::privacy.info(fmt::format("Privacy scan: sources={} duration={} seconds", scan.sources.size(),
                                  std::chrono::duration<double>(scan.duration).count()));
    // Writes lines such as "[2] Google Chrome running=true historySync=off history=42". Neither
    // the profile's name nor its folder is among them.
    for (std::size_t index = 0; index < scan.sources.size(); ++index) {
        const PrivacySource& source = scan.sources[index];
        auto line = fmt::format("  [{}] {} running={}", index + 1, source.name, source.isRunning);
        if (source.historySync) line += fmt::format(" historySync={}", mac::caseName(*source.historySync));
        for (const PrivacyTrace& trace : source.traces)
            line += fmt::format(" {}={}", mac::caseName(trace.kind), trace.reading.logDescription());
        Log::privacy.info(line);
    }
}

} // namespace

PrivacyScan PrivacyScanner::scan(bool logs) const {
    const auto start = mac::ContinuousClock::now();
    // Taken once and before anything is read, so that both browsers are judged at the same moment.
    const auto running = runningBundleIDs();
    PrivacyScan scan{.sources = {safariSource(*this, running.contains(safariID))}};
    std::ranges::move(chromiumSources(chrome, home, running.contains(chrome.bundleID)),
                      std::back_inserter(scan.sources));
    scan.sources.push_back(SharedRecentItems().source(home));
    // Stops before the log is written, so the time covers only the reading.
    scan.duration = mac::ContinuousClock::now() - start;
    if (logs) logScan(scan);
    return scan;
}

} // namespace norvale
