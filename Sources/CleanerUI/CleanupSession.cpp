/*
 * Runs the scan and publishes its state in observed fields. startScan() starts it as the session's
 * task, which reads the access rights, loads the rules, lets the engine scan and prepares the
 * findings on a worker. It ends in results with the safe items selected, in idle when cancelled,
 * or in failed when the rules don't load. The clean and the review of the same session work on the
 * findings and selection set here.
 */
#include "CleanupSession.h"

#include "FreedOnWorker.h"

#include <CleanupEngine/CleanupEngine.h>
#include <CleanupEngine/Log.h>
#include <CleanupEngine/RuleLoader.h>
#include <Data/CaseNames.h>
#include <SectionKit/DeletionServices.h>

#include <fmt/format.h>

namespace norvale {
namespace {

// Read once per scan and used for both the engine and the log, so the logged rights are those the
// scan ran with. Without a system cleaner the helper counts as unsupported.
AccessSnapshot accessNow(const AccessStore& access, SystemCleaner* systemCleaner) {
    return {
        .homeGranted = access.homeAccess() != HomeAccessState::missing,
        .fullDiskGranted = access.fullDiskAccess() == FullDiskAccessState::granted,
        .helper = systemCleaner ? systemCleaner->helperAccess() : HelperAccess::unsupported,
        .userTempGranted = access.claudeTempAccess() != HomeAccessState::missing,
    };
}

// Starts from an empty selection with room for all items, as the item numbers run through all
// categories.
ItemSelection safeItems(const CleanupFindings& findings) {
    ItemSelection selection(findings.allItems()->size());
    for (const ReviewCategory& category : findings.categories())
        apply(SelectionPreset::safe, category.sections, selection);
    return selection;
}

// The skipped counts come from the raw result, since findings.categories() leaves out categories
// that have nothing to show.
std::string summary(const CleanupFindings& findings, const ItemSelection& selection, const AccessSnapshot& access) {
    std::int64_t skippedFolders = 0, skippedSettings = 0;
    for (const CleanupCategory& category : findings.result().categories) {
        for (const CleanupGroup& group : category.groups) {
            skippedFolders += group.skippedForFullDisk;
            skippedSettings += group.skippedAppleSettings;
        }
    }
    return fmt::format("found={} onDisk={} selected={} home={} fullDisk={} helper={} userTemp={} appleSkipped={} "
                       "appleSettingsSkipped={}",
                       findings.freedBytes(findings.allItems()), findings.result().onDiskBytes(),
                       findings.freedBytes(findings.allItems(), selection), access.homeGranted, access.fullDiskGranted,
                       mac::caseName(access.helper), access.userTempGranted, skippedFolders, skippedSettings);
}

} // namespace

CleanupSession::CleanupSession(AccessStore& accessStore, SystemCleaner* cleaner) :
    access(accessStore), systemCleaner(cleaner) {}

void CleanupSession::startScan() {
    // Scan and clean share task_, so a press during either does nothing.
    if (!isBusy()) task_ = mac::start(scan());
}

void CleanupSession::cancel() {
    Log::cleanup.info(fmt::format("Cleaner: cancel requested in phase {}", mac::caseName(phase())));
    // Only asks the task to stop. The phase stays as it is until the running flow ends and sets
    // the next one.
    task_.cancel();
}

/// The last findings stay until there are new ones: a cancelled scan loses nothing.
mac::Task<> CleanupSession::scan() {
    phase_ = Phase::scanning;
    scanningGroup_ = "";
    errorText_ = "";
    report_ = std::nullopt;
    showsCleanSummary_ = false;

    const AccessSnapshot snapshot = accessNow(access, systemCleaner);
    auto rules = RuleLoader::load();
    if (!rules) {
        // The text is set before the phase, so the failed screen has it from the start.
        errorText_ = rules.error().description();
        phase_ = Phase::failed;
        Log::cleanup.error("Cleaner scan failed: " + errorText());
        co_return;
    }
    const std::string& home = access.homeDirectory;
    const CleanupEngine engine(std::move(*rules), home, DeletionServices::ownFolders(home));
    auto result = co_await engine.scan(snapshot, [this](const std::string& title) { scanningGroup_.setSoon(title); });
    // No result means the scan was cancelled. The phase goes back to idle, but findings_ and
    // selection_ haven't been touched yet.
    if (!result) {
        phase_ = Phase::idle;
        Log::cleanup.info("Cleaner scan cancelled");
        co_return;
    }
    // The owner resolver has to be made first, as the next line moves the result away. The lambda
    // may refer to `result` because the coroutine keeps it until the worker is done.
    findings_ = co_await mac::onWorker([&] {
        auto owners = std::make_shared<OwnerResolver>(result->ownerTable);
        return freedOnWorker(CleanupFindings(std::move(*result), std::move(owners)));
    });
    // A selection holds item numbers, which mean other items in new findings, so it is made anew
    // rather than carried over. The review's owners, built from the old findings, go too, and the
    // phase changes last.
    selection_ = safeItems(*findings());
    reviewOwners_ = std::vector<ReviewOwner>();
    reviewOwnerID = std::nullopt;
    phase_ = Phase::results;
    Log::cleanup.info("Cleaner scan done: " + summary(*findings(), selection(), snapshot));
}

bool CleanupSession::isMissing(GroupStatus::Kind what) const {
    return std::ranges::any_of(findings()->categories(), [&](const ReviewCategory& category) {
        return std::ranges::any_of(category.sections,
                                   [&](const ReviewSection& section) { return section.group->status.kind == what; });
    });
}

void CleanupSession::reset() {
    // Back to a session without a scan. The findings become an empty object rather than null,
    // because callers use findings() unchecked.
    phase_ = Phase::idle;
    findings_ = std::make_shared<const CleanupFindings>();
    selection_ = ItemSelection();
    reviewOwners_ = std::vector<ReviewOwner>();
    report_ = std::nullopt;
    errorText_ = "";
    showsCleanSummary_ = false;
}

} // namespace norvale
