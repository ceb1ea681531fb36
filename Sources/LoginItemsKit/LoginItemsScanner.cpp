#include "LoginItemsScanner.h"

#include "Log.h"
#include "LoginItemsBuilder.h"
#include "SharedFileListReader.h"

#include <Files/Path.h>
#include <Messages/ServiceRegistration.h>
#include <Services/InstalledApplications.h>
#include <Services/UserIdentifier.h>
#include <Text/Compare.h>

#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <unistd.h>

namespace norvale {

namespace {

/// The system's own records are kept under this user.
constexpr uid_t nobody = static_cast<uid_t>(-2);

std::vector<std::string> recordUsers() {
    std::vector<std::string> users;
    for (const uid_t user : {getuid(), nobody})
        if (auto identifier = mac::userIdentifier(user)) users.push_back(std::move(*identifier));
    return users;
}

LoginItemState legacyState(const std::string& jobFile) {
    using Status = mac::ServiceRegistration::Status;
    switch (mac::ServiceRegistration::statusOfJobFile(jobFile)) {
    case Status::enabled: return LoginItemState::on;
    case Status::requiresApproval: return LoginItemState::off;
    default: return LoginItemState::unknown;
    }
}

/// Finds apps by their identifiers. Most scans don't ask, so the apps are looked up when the first one does.
class ApplicationLookup {
public:
    std::optional<std::string> operator()(const std::string& identifier) {
        if (!apps_) apps_ = mac::installedApplications();
        const auto found = std::ranges::find_if(*apps_, [&](const mac::InstalledApplication& app) {
            return app.bundleIdentifier && mac::equalIgnoringCase(*app.bundleIdentifier, identifier);
        });
        return found == apps_->end() ? std::nullopt : std::optional(found->path);
    }

private:
    std::optional<std::vector<mac::InstalledApplication>> apps_;
};

std::string itemLine(const LoginItem& item) {
    std::set<std::string_view> triggers;
    for (const LaunchTrigger trigger : item.triggers)
        triggers.insert(mac::caseName(trigger));
    return fmt::format("Item: {} \"{}\" developer={} state={} running={} broken={} triggers={} label={}",
                       mac::caseName(item.kind), item.name, item.developer.value_or("-"), mac::caseName(item.state),
                       item.isRunning, item.isBroken, fmt::join(triggers, "+"), item.label.value_or("-"));
}

void logSummary(const LoginItemsScan& scan, bool logsItems) {
    std::vector<std::string> sources;
    for (const auto& [name, status] : scan.sources)
        sources.push_back(name + "=" + status.summary());
    Log::loginItems.info(fmt::format("Sources: {}", fmt::join(sources, ", ")));
    Log::loginItems.info(fmt::format("Found {} items in {} seconds, placeholders={} invalid={} staleRecords={}",
                                     scan.items.size(), std::chrono::duration<double>(scan.duration).count(),
                                     scan.placeholderCount, scan.invalidFiles.size(), scan.staleRecordCount));
    if (!logsItems) return;
    for (const LoginItem& item : scan.items)
        Log::loginItems.info(itemLine(item));
}

} // namespace

LoginItemsScanner::LoginItemsScanner(const std::string& home) :
    folders{{LoginItemKind::userAgent, mac::joined(home, "Library/LaunchAgents")},
            {LoginItemKind::systemAgent, "/Library/LaunchAgents"},
            {LoginItemKind::systemDaemon, "/Library/LaunchDaemons"}} {}

LoginItemsScan LoginItemsScanner::scan(bool logsItems) const {
    const auto start = std::chrono::steady_clock::now();
    LoginItemsScan scan;
    const auto add = [&](std::string_view name, LoginSourceStatus status, std::optional<LoginItemSource> source) {
        if (source && status.isRead()) scan.readSources.insert(*source);
        scan.sources.emplace_back(name, std::move(status));
    };
    const auto addItems = [&](std::vector<LoginItem> items) {
        std::ranges::move(items, std::back_inserter(scan.items));
    };

    const auto entries = SharedFileListReader().entries();
    add("Open at Login", entries ? LoginSourceStatus::read(entries->size()) : LoginSourceStatus::unavailable("no list"),
        LoginItemSource::openAtLogin);
    const auto records = recordStore.records(recordUsers());
    add("macOS records",
        records ? LoginSourceStatus::read(records->size()) : LoginSourceStatus::unavailable(records.error()),
        LoginItemSource::records);
    const RunningPrograms running = RunningPrograms::current();
    add("Running programs", LoginSourceStatus::read(running.paths.size()), std::nullopt);

    const LoginItemsBuilder builder{.records = records.value_or(std::vector<BackgroundRecord>()),
                                    .running = running,
                                    .legacyState = legacyState,
                                    .applicationURL = ApplicationLookup(),
                                    .developerName = developerName,
                                    .disabled = DisabledJobs::read(),
                                    .canSwitchAgents = canSwitchAgents,
                                    .canAddToOpenAtLogin = canAddToOpenAtLogin};
    addItems(builder.build(entries.value_or(std::vector<OpenAtLoginEntry>()), removed));
    for (const LaunchdFolder& folder : folders) {
        auto contents = folder.read();
        const auto name = mac::caseName(folder.kind);
        add(name, contents.status, mac::caseNamed<LoginItemSource>(name));
        addItems(builder.jobItems(contents.jobs, folder.kind));
        scan.placeholderCount += contents.placeholders;
        std::ranges::move(contents.invalidFiles, std::back_inserter(scan.invalidFiles));
    }
    auto embedded = builder.embeddedItems();
    addItems(std::move(embedded.items));
    scan.staleRecordCount = embedded.staleRecordCount;

    scan.items = sortedItems(std::move(scan.items));
    scan.duration = std::chrono::steady_clock::now() - start;
    logSummary(scan, logsItems);
    return scan;
}

std::vector<LoginItem> LoginItemsScanner::sortedItems(std::vector<LoginItem> items) {
    mac::sortLikeFinder(items, &LoginItem::name);
    std::ranges::stable_sort(items, {}, &LoginItem::kind);
    return items;
}

} // namespace norvale
