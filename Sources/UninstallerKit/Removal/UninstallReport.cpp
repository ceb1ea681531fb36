#include "UninstallReport.h"

#include <SafeDelete/BirthDate.h>

#include <algorithm>

namespace norvale {
namespace {

/// Collects what lies in the Trash and can be put back.
void append(std::vector<RestoreEntry>& entries, const DeletionOutcome& outcome, bool isBundle,
            const std::vector<std::string>& owners) {
    if (outcome.result == DeletionResult::trashed && outcome.trashedTo)
        entries.push_back({outcome.request.url, *outcome.trashedTo, isBundle, owners, birthDate(*outcome.trashedTo)});
}

} // namespace

std::vector<DeletionOutcome> UninstallReport::allOutcomes() const {
    std::vector<DeletionOutcome> all;
    for (const AppUninstallOutcome& app : apps) {
        all.push_back(app.bundle);
        all.insert(all.end(), app.items.begin(), app.items.end());
    }
    std::ranges::transform(shared, std::back_inserter(all), &SharedOutcome::outcome);
    return all;
}

std::int64_t UninstallReport::freedBytes() const {
    std::int64_t bytes = 0;
    for (const DeletionOutcome& outcome : allOutcomes())
        if (outcome.result.isHandled()) bytes += outcome.request.expectedBytes;
    return bytes;
}

std::size_t UninstallReport::removedAppCount() const {
    return static_cast<std::size_t>(std::ranges::count_if(apps, &AppUninstallOutcome::bundleRemoved));
}

std::size_t UninstallReport::problemCount() const {
    std::size_t count = sharedNotAttempted;
    for (const DeletionOutcome& outcome : allOutcomes())
        if (!outcome.result.isHandled()) ++count;
    for (const AppUninstallOutcome& app : apps) {
        count += app.notAttempted;
        if (app.keptBundle) --count; // its bundle was to stay
    }
    return count;
}

std::vector<RestoreEntry> UninstallReport::restoreEntries() const {
    if (dryRun) return {};
    std::vector<RestoreEntry> items, bundles;
    std::vector<std::string> returning; // apps that can be put back, or never left
    for (const AppUninstallOutcome& app : apps) {
        const std::vector<std::string> owner{app.app.path()};
        auto count = bundles.size();
        if (!app.keptBundle) append(bundles, app.bundle, true, owner);
        if (!app.keptBundle && bundles.size() == count) continue;
        returning.push_back(app.app.path());
        for (const DeletionOutcome& item : app.items)
            append(items, item, false, owner);
    }
    auto isReturning = [&](const std::string& path) { return std::ranges::count(returning, path) > 0; };
    for (const SharedOutcome& removal : shared)
        if (std::ranges::all_of(removal.appPaths, isReturning)) append(items, removal.outcome, false, removal.appPaths);
    items.insert(items.end(), bundles.begin(), bundles.end());
    return items;
}

std::optional<UninstallRecord> UninstallReport::historyRecord(mac::Date date) const {
    UninstallRecord record{.id = mac::Uuid::random(), .date = date, .bytes = freedBytes(), .entries = restoreEntries()};
    if (record.entries.empty()) return std::nullopt;
    std::vector<std::string> atLogin;
    for (const AppUninstallOutcome& app : apps) {
        if (!app.bundleHandled()) continue;
        record.apps.push_back({app.app.name, app.app.path(), app.app.bundleIdentifier});
        atLogin.insert(atLogin.end(), app.openAtLoginRemoved.begin(), app.openAtLoginRemoved.end());
    }
    if (!atLogin.empty()) record.openAtLogin = std::move(atLogin);
    record.services = UninstallRecord::recordedServices(services, record.entries);
    if (!finderURLs.empty()) record.hadFinderItems = true;
    return record;
}

} // namespace norvale
