/*
 * Writes a scan's results to the log, one function for each stage: first a line of totals, then,
 * for related files and leftovers, lines about single ones. It only reads the findings. Sizes
 * missing there count as 0, so AppScan calls each function after it has stored what that stage
 * measured; earlier calls would log totals that are too small.
 */
#include "ScanLog.h"

#include <Data/CaseNames.h>
#include <Text/Bytes.h>
#include <Text/Lists.h>
#include <UninstallerKit/Log.h>
#include <UninstallerKit/LogTexts.h>

#include <algorithm>
#include <fmt/format.h>
#include <numeric>
#include <unordered_set>

namespace norvale::ScanLog {
namespace {

// Limits for the lines about single apps and groups; the totals cover all of them.
constexpr std::size_t mostApps = 10, mostGroups = 15;

// The dash keeps a field from looking cut off when its list is empty.
std::string listOrDash(const std::vector<std::string>& texts) {
    return texts.empty() ? "-" : mac::joinedTexts(texts, ", ");
}

// An item without a size isn't incomplete, just not measured.
bool isIncomplete(const AppFindings& findings, const RelatedItem& item) {
    const auto size = findings.itemSize(item);
    return size && !size->isComplete;
}

bool isByName(const RelatedItem& item) { return item.confidence == MatchConfidence::name; }

/// The first elements when sorted by their bytes, largest first.
template <class Element, class Bytes>
std::vector<std::pair<std::int64_t, const Element*>> largest(const std::vector<Element>& elements, std::size_t count,
                                                             Bytes bytesOf) {
    // The bytes are worked out once per element and kept beside a pointer, so sorting neither sums
    // again nor copies elements. The pointers lead into `elements`, which must outlive the result.
    std::vector<std::pair<std::int64_t, const Element*>> sorted;
    for (const Element& element : elements)
        sorted.emplace_back(bytesOf(element), &element);
    // Compares the bytes alone, not the pointers; elements of equal size keep their order, so the
    // log stays the same for the same findings.
    std::ranges::stable_sort(sorted, std::greater(), &std::pair<std::int64_t, const Element*>::first);
    // Without the minimum, a list of 3 with a count of 10 would be filled up with 7 null pointers.
    sorted.resize(std::min(sorted.size(), count));
    return sorted;
}

void relatedOfLargestApps(const AppFindings& findings) {
    const auto relatedBytes = [&](const InstalledApp& app) { return findings.relatedBytes(app); };
    for (const auto& [bytes, app] : largest(findings.apps, mostApps, relatedBytes)) {
        // Apps without bytes of their own are passed over, so there may be fewer lines than
        // `mostApps`.
        if (bytes <= 0) continue;
        const auto& items = findings.relatedItems(*app);
        // `related` sums unshared files only, but `items` counts the shared ones, too: an app with
        // nothing but shared files gets no line at all.
        Log::uninstaller.info(fmt::format(
            "Related: {} app={} related={} items={} byName={} incomplete={}", app->name,
            mac::byteCount(findings.appBytes(*app).value_or(0)), mac::byteCount(bytes), items.size(),
            std::ranges::count_if(items, isByName),
            std::ranges::count_if(items, [&](const RelatedItem& item) { return isIncomplete(findings, item); })));
    }
}

/// Matches that somebody may want to look at again.
void doubtful(const AppFindings& findings, const InstalledApp& app, const RelatedItem& item) {
    // Passes over items that were matched by more than a name and belong to one app. An item that
    // is both found by name and shared still makes a single line.
    if (!isByName(item) && item.isUnshared()) return;
    Log::uninstaller.info(
        fmt::format("Related {}: {} <- {} {} ({}){}", mac::caseName(item.confidence), app.name, item.path(),
                    mac::byteCount(findings.itemBytes(item)), item.reason,
                    item.isUnshared() ? "" : " shared with " + mac::joinedTexts(item.sharedWith, ", ")));
}

} // namespace

void apps(const AppInventoryResult& result, HomeAccessState homeAccess) {
    const auto& found = result.apps;
    Log::uninstaller.info(fmt::format(
        "Uninstaller found {} apps in {}: appStore={} needsAdmin={} lastUsedKnown={} skippedSymlinks={} home={} "
        "unreadableRoots={}",
        found.size(), secondsText(result.duration),
        std::ranges::count(found, AppSource::appStore, &InstalledApp::source),
        std::ranges::count(found, AppOwnership::needsAdmin, &InstalledApp::ownership),
        std::ranges::count_if(found, [](const InstalledApp& app) { return app.lastUsed.has_value(); }),
        result.skippedSymlinks, mac::caseName(homeAccess), listOrDash(result.unreadableRoots)));
}

void appSizes(const AppFindings& findings, Duration duration) {
    std::int64_t bytes = 0;
    for (const auto& [app, size] : findings.appSizes)
        bytes += size;
    // The first number counts apps with a size, the second all that were listed: 48/50 means that
    // two have none.
    Log::uninstaller.info(fmt::format("Uninstaller sizes: {}/{} apps, {}, {}", findings.appSizes.size(),
                                      findings.apps.size(), mac::byteCount(bytes), secondsText(duration)));
}

// `finding` is part of `total`, as AppScan takes both from the same start; the difference is the
// time for measuring.
void related(const AppFindings& findings, const std::vector<std::string>& unreadableLocations, Duration finding,
             Duration total) {
    // Items are counted once per app that lists them, but incomplete ones once per path, and
    // shared ones add no bytes. With a file of 10 MB for one app and one of 5 MB listed by two,
    // this gives 3 items, 2 shared and 10 MB selected.
    int count = 0, byName = 0, shared = 0;
    std::int64_t bytes = 0;
    std::unordered_set<std::string> incomplete;
    for (const InstalledApp& app : findings.apps)
        for (const RelatedItem& item : findings.relatedItems(app)) {
            ++count;
            byName += isByName(item);
            shared += !item.isUnshared();
            if (item.isUnshared()) bytes += findings.itemBytes(item);
            if (isIncomplete(findings, item)) incomplete.insert(item.path());
        }
    Log::uninstaller.info(fmt::format("Uninstaller related: {} items for {} apps, selected {}, byName={} shared={} "
                                      "incomplete={} find={} total={} unreadableLocations={}",
                                      count, findings.related.size(), mac::byteCount(bytes), byName, shared,
                                      incomplete.size(), secondsText(finding), secondsText(total),
                                      listOrDash(unreadableLocations)));
    relatedOfLargestApps(findings);
    // A second pass, so that these lines follow those of the largest apps. It covers every app,
    // whatever its size.
    for (const InstalledApp& app : findings.apps)
        for (const RelatedItem& item : findings.relatedItems(app))
            doubtful(findings, app, item);
}

void leftovers(const AppFindings& findings, Duration measuring) {
    // Taken once, so that the total and the lines of the groups judge by the same moment which
    // ones are recent.
    const auto now = mac::now();
    std::size_t itemCount = 0;
    std::int64_t bytes = 0;
    std::vector<std::string> ids, hints;
    for (const LeftoverGroup& group : findings.leftovers) {
        itemCount += group.items.size();
        bytes += findings.groupBytes(group);
        ids.push_back(group.id);
        // Only groups that name a related app give a hint, so there can be fewer hints than ids.
        if (group.relatedApp) hints.push_back(group.id + " [" + *group.relatedApp + "]");
    }
    Log::uninstaller.info(fmt::format(
        "Leftovers found: groups={} items={} {} recentlyUsed={} measured in {}", ids.size(), itemCount,
        mac::byteCount(bytes),
        std::ranges::count_if(findings.leftovers, [&](const LeftoverGroup& group) { return group.isRecent(now); }),
        secondsText(measuring)));
    Log::uninstaller.info("Leftover groups: " + mac::joinedTexts(ids, ", "));
    Log::uninstaller.info("Leftover hints: " + mac::joinedTexts(hints, ", "));

    const auto groupBytes = [&](const LeftoverGroup& group) { return findings.groupBytes(group); };
    // Each line shows the path of the group's first item as an example, which requires that no
    // group is empty.
    for (const auto& [size, group] : largest(findings.leftovers, mostGroups, groupBytes))
        Log::uninstaller.info(fmt::format("Leftover: {} items={} {}{}{} e.g. {}", group->id, group->items.size(),
                                          mac::byteCount(size), group->isRecent(now) ? " recentlyUsed" : "",
                                          group->relatedApp ? " [" + *group->relatedApp + "]" : "",
                                          group->items.front().path()));
}

} // namespace norvale::ScanLog
