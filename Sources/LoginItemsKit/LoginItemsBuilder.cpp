/*
 * Builds the rows for everything that starts by itself from list entries, noted removals, launchd
 * jobs and the system's background records. Rows come about in three ways: for apps that open at
 * login, for job files in launchd's folders and for helpers inside apps. The records serve all
 * three, either as the source of a row or to fill in its developer and state. Each row also gets
 * its control here, which later decides whether and how the switcher may act on it.
 */
#include "LoginItemsBuilder.h"

#include "MissingFile.h"

#include <CoreKit/AppBundlePath.h>
#include <Files/Path.h>
#include <LaunchdKit/LaunchdPlist.h>

#include <algorithm>
#include <array>

namespace norvale {

namespace {

using Kind = LoginItemControl::Kind;
using OptionalPath = std::optional<std::string>;

// An absent path equals nothing, not even another absent one, so entries that have lost their
// files don't match each other.
bool isSameFile(const OptionalPath& path, const OptionalPath& other) {
    return path && other && mac::standardized(*path) == mac::standardized(*other);
}

// Only a certain yes counts as gone. Without a path, or where isMissing can't tell, the answer is
// no.
bool isGone(const OptionalPath& path) { return path && isMissing(*path) == true; }

/// "Calendar Sync" for "/Applications/Calendar Sync.app".
std::string appName(const std::string& path) { return mac::withoutExtension(mac::lastComponent(path)); }

std::string withoutAppExtension(std::string name) {
    if (name.ends_with(".app")) name.resize(name.size() - 4);
    return name;
}

template <std::size_t count>
bool startsWithAny(const std::string& text, const std::array<std::string_view, count>& starts) {
    return std::ranges::any_of(starts, [&](std::string_view start) { return text.starts_with(start); });
}

// Label and place must both fit. A job that calls itself "com.apple.x" but runs "/Users/ann/x" is
// still shown, and so is one whose program isn't known.
bool belongsToSystem(const LaunchdJob& job) {
    constexpr std::array<std::string_view, 3> folders{"/System/", "/usr/libexec/", "/Library/Apple/"};
    return job.label.starts_with("com.apple.") && job.program &&
           startsWithAny(mac::standardized(*job.program), folders);
}

/// What a job is called that belongs to no app. Shells and other tools of the system say nothing about what they do.
std::string jobName(const LaunchdJob& job, const BackgroundRecord* record) {
    constexpr std::array<std::string_view, 4> toolFolders{"/bin", "/sbin", "/usr/bin", "/usr/sbin"};
    if (record && record->name) return *record->name;
    // The folder has to match exactly: a job that runs "/bin/sh" goes by its label, while one that
    // runs "/usr/local/bin/tool" is called "tool".
    if (job.program && std::ranges::find(toolFolders, mac::parent(*job.program)) == toolFolders.end())
        return mac::lastComponent(*job.program);
    return job.label;
}

} // namespace

// Open at Login

/// What all apps that open at login have in common; the state and how they are switched follow.
LoginItem LoginItemsBuilder::listItem(const OptionalPath& app, const std::string& name) const {
    // The record is needed for the developer alone. If there is none, or it names no developer,
    // the app itself is looked up.
    const auto record = std::ranges::find_if(
        records, [&](const BackgroundRecord& record) { return record.isApp() && isSameFile(record.url, app); });
    const auto recorded = record == records.end() ? std::nullopt : record->developer;
    return {.id = LoginItem::makeID(LoginItemKind::openAtLogin, app.value_or(name)),
            .kind = LoginItemKind::openAtLogin,
            .name = app ? appName(*app) : withoutAppExtension(name),
            .developer = recorded ? recorded : developerOf(app),
            .url = app,
            .program = app,
            .application = app,
            .triggers = {LaunchTrigger::atLogin},
            .isBroken = isGone(app),
            .isRunning = isRunning(app)};
}

std::vector<LoginItem> LoginItemsBuilder::build(const std::vector<OpenAtLoginEntry>& entries,
                                                const std::vector<RemovedLoginItem>& removed) const {
    // Shared by listed and removed apps. With removeOnly a listed app can still be taken off, but
    // the switcher won't add a removed one.
    const auto switched = LoginItemControl::of(canAddToOpenAtLogin ? Kind::openAtLogin : Kind::removeOnly);
    std::vector<LoginItem> items;
    for (const OpenAtLoginEntry& entry : entries) {
        LoginItem& item = items.emplace_back(listItem(entry.url, entry.name));
        item.state = LoginItemState::on;
        item.control = entry.url ? switched : LoginItemControl::locked(LoginItemLock::missingApp);
        item.source = LoginItemSource::openAtLogin;
    }
    for (const BackgroundRecord& record : records) {
        // With enabled as bit 1 and allowed as bit 2, a disposition of 1 passes, while 0 and 3 are
        // skipped.
        if (!record.isApp() || !record.isEnabled() || record.isAllowed()) continue;
        LoginItem& item = items.emplace_back(listItem(record.url, record.name.value_or(record.jobLabel())));
        item.state = LoginItemState::off;
        item.control = LoginItemControl::locked(LoginItemLock::turnedOffInSettings);
        item.source = LoginItemSource::records;
    }
    // Removed apps are compared with the rows made up to here, not with one another. A count stays
    // valid while the loop below adds rows; an iterator might not, as the vector can move.
    const std::size_t listed = items.size();
    for (const RemovedLoginItem& entry : removed) {
        const auto isListed = [&](const LoginItem& item) { return isSameFile(item.url, entry.path); };
        // Rows from the records count as listed, too, so an app turned off in System Settings
        // doesn't appear again as a removed one.
        if (isGone(entry.path) || std::any_of(items.begin(), items.begin() + std::ptrdiff_t(listed), isListed))
            continue;
        LoginItem& item = items.emplace_back(listItem(entry.path, entry.name));
        item.state = LoginItemState::off;
        item.control = switched;
        item.source = LoginItemSource::openAtLogin;
    }
    return items;
}

// launchd's folders

std::vector<LoginItem> LoginItemsBuilder::jobItems(const std::vector<LaunchdJob>& jobs, LoginItemKind kind) const {
    std::vector<LoginItem> items;
    for (const LaunchdJob& job : jobs)
        if (!belongsToSystem(job)) items.push_back(jobItem(job, kind));
    return items;
}

// Joins a job with its record, found by the path of the job file. The source is looked up by the
// name of the kind, so the kind must be one that LoginItemSource names as well; embedded isn't.
LoginItem LoginItemsBuilder::jobItem(const LaunchdJob& job, LoginItemKind kind) const {
    const auto found = std::ranges::find_if(records, [&](const BackgroundRecord& record) {
        return record.isJobFile() && isSameFile(record.url, job.file);
    });
    const BackgroundRecord* record = found == records.end() ? nullptr : &*found;
    // User and system agents share the current user's set; only daemons use the one for the whole
    // Mac.
    const bool isDisabled =
        (kind == LoginItemKind::systemDaemon ? disabled.daemons : disabled.agents).contains(job.label);

    // The system's own answer covers launchd's switch, too, so it says nothing of a job that is disabled there.
    LoginItemState settings = isDisabled ? LoginItemState::unknown : legacyState(job.file);
    // The record decides only where the system gave no answer. A job with neither stays unknown,
    // which doesn't lock it.
    if (settings == LoginItemState::unknown && record)
        settings = record->isAllowed() ? LoginItemState::on : LoginItemState::off;

    const OptionalPath application = jobApplication(job);
    // State and control may differ on purpose. If launchd has disabled an agent whose record is
    // allowed, settings is on: the row shows off, yet jobControl can leave it switchable. If the
    // record isn't allowed, settings is off and the row is locked.
    return {.id = LoginItem::makeID(kind, job.file),
            .kind = kind,
            .name = application ? appName(*application) : jobName(job, record),
            .developer = record && record->developer ? record->developer : developerOf(job.program),
            .label = job.label,
            .url = job.file,
            .program = job.program,
            .application = application,
            .triggers = job.triggers,
            .state = isDisabled ? LoginItemState::off : settings,
            .isBroken = isGone(job.program),
            .isRunning = isRunning(job.program),
            .control = jobControl(job, kind, settings),
            .source = *mac::caseNamed<LoginItemSource>(mac::caseName(kind))};
}

/// What launchd alone has switched off can be switched on again; what System Settings forbid can't.
LoginItemControl LoginItemsBuilder::jobControl(const LaunchdJob& job, LoginItemKind kind,
                                               LoginItemState settingsState) const {
    // The order decides which reason the user sees: a daemon is locked as a daemon even if System
    // Settings forbid it, and a job forbidden there shows that before a protected label.
    if (kind == LoginItemKind::systemDaemon) return LoginItemControl::locked(LoginItemLock::systemDaemon);
    if (settingsState == LoginItemState::off) return LoginItemControl::locked(LoginItemLock::turnedOffInSettings);
    if (!canSwitchAgents) return LoginItemControl::locked(LoginItemLock::notAvailable);
    if (!LaunchdLabel::isValid(job.label)) return LoginItemControl::locked(LoginItemLock::protectedLabel);
    return LoginItemControl::of(Kind::launchAgent);
}

// The identifiers that the job names come first, and the first one that leads to an app wins.
// Failing that, the app is derived from the path of the program.
OptionalPath LoginItemsBuilder::jobApplication(const LaunchdJob& job) const {
    for (const std::string& identifier : job.associatedBundleIdentifiers)
        if (auto app = applicationURL(identifier)) return app;
    return job.program ? AppBundlePath::bundlePath(*job.program) : std::nullopt;
}

// Helpers inside apps

LoginItemsBuilder::Embedded LoginItemsBuilder::embeddedItems() const {
    Embedded embedded;
    for (const BackgroundRecord& record : records) {
        if (!record.isEnabled() || !record.isEmbedded()) continue;
        // Only an app's record will do; another record with the same identifier is passed over.
        const BackgroundRecord* app = recordNamed(record.container, true);
        // A helper whose app is unknown or gone is counted as stale and gets no row. Helpers of
        // apps under "/System/" are neither counted nor shown.
        if (!app || !app->url || isGone(app->url))
            ++embedded.staleRecordCount;
        else if (!app->url->starts_with("/System/"))
            embedded.items.push_back(embeddedItem(record, *app->url));
    }
    return embedded;
}

LoginItem LoginItemsBuilder::embeddedItem(const BackgroundRecord& record, const std::string& app) const {
    const std::string inApp = record.url.value_or("");
    // A relative path is taken from the app: "Contents/Library/x.plist" in "/Applications/X.app"
    // becomes "/Applications/X.app/Contents/Library/x.plist".
    const std::string file = inApp.starts_with('/') ? inApp : mac::joined(app, inApp);
    // The container may be of any kind here, since it only lends its developer.
    const BackgroundRecord* container = recordNamed(record.container, false);
    // The sets hold plain labels, so the number in front of the record's identifier has to be cut
    // before the lookup.
    const bool isDisabled =
        (record.kind & BackgroundRecord::daemon ? disabled.daemons : disabled.agents).contains(record.jobLabel());
    // Filled from the records alone. Being disabled in launchd or not allowed in System Settings
    // is each enough for off.
    LoginItem item{.id = LoginItem::makeID(LoginItemKind::embedded, file),
                   .kind = LoginItemKind::embedded,
                   .name = record.name.value_or(appName(app)),
                   .developer = record.developer || !container ? record.developer : container->developer,
                   .label = record.jobLabel(),
                   .url = file,
                   .application = app,
                   .state = isDisabled || !record.isAllowed() ? LoginItemState::off : LoginItemState::on,
                   .control = LoginItemControl::locked(LoginItemLock::insideApp),
                   .source = LoginItemSource::records};

    // The file to ask for a developer if the records name none: the app, or the program once a job
    // file was read. A job without a known program leaves this empty, and the developer stays
    // unknown.
    OptionalPath signedByDeveloper = app;
    if (record.kind & BackgroundRecord::loginItem) { // an app of its own
        item.program = file;
        item.triggers = {LaunchTrigger::atLogin};
        item.isRunning = isRunning(file);
    } else if (const auto job = LaunchdJob::read(file, app)) {
        // The job file's own label replaces the one derived from the record. If the file gives no
        // job, the row keeps the record's label and has no program or triggers.
        item.label = job->label;
        item.program = job->program;
        item.triggers = job->triggers;
        item.isBroken = isGone(job->program);
        item.isRunning = isRunning(job->program);
        signedByDeveloper = job->program;
    }
    if (!item.developer) item.developer = developerOf(signedByDeveloper);
    return item;
}

// Gives the first match as a pointer into the records, good only while that list isn't changed. An
// absent identifier finds nothing, as a string never equals an empty optional.
const BackgroundRecord* LoginItemsBuilder::recordNamed(const OptionalPath& identifier, bool isApp) const {
    const auto found = std::ranges::find_if(records, [&](const BackgroundRecord& record) {
        return record.identifier == identifier && (!isApp || record.isApp());
    });
    return found == records.end() ? nullptr : &*found;
}

OptionalPath LoginItemsBuilder::developerOf(const OptionalPath& program) const {
    return program ? developerName(*program) : std::nullopt;
}

bool LoginItemsBuilder::isRunning(const OptionalPath& program) const { return program && running.isRunning(*program); }

} // namespace norvale
