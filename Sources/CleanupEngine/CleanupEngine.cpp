/*
 * Scans in three steps, each on a worker: it resolves the folders of all rules, settles in Claims
 * which rule has which folder, and then runs a GroupScan for one rule after another. The one
 * Claims object remembers resolved links while it is asked, which works without a lock because
 * each group is awaited before the next begins. The groups are then sorted into the categories of
 * the rule set. Cancelling drops everything found so far.
 */
#include "CleanupEngine.h"

#include "Claims.h"
#include "ClaudeSessions.h"
#include "GroupScan.h"

#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <SafeDelete/PathRules.h>
#include <SafeDelete/UserTempRoots.h>
#include <Tasks/ContinuousClock.h>

#include <unistd.h>

namespace norvale {

using Requirement = CleanupRule::Requirement;
using Status = GroupStatus::Kind;

namespace {

/// After a restart the records are still there, but not the folder that the user would have to choose.
bool mayHaveClaudeSessions(const std::string& home, const std::optional<std::string>& tempBase) {
    const auto records = ClaudeSessions::recordFiles(home);
    const auto folder = mac::fileStatus(UserTempRoots::roots(::getuid(), tempBase).front());
    // Any error but a missing folder counts as a folder that is there, since it may only be closed
    // to this process.
    return records && !records->empty() && (folder || folder.error() != mac::ErrorCode::noSuchFile);
}

} // namespace

CleanupEngine::CleanupEngine(RuleSet rules, std::string home, const std::vector<std::string>& excludedFolders,
                             std::optional<std::string> tempBase) :
    rules_(std::move(rules)), home_(standardizedPath(home)), tempBase_(std::move(tempBase)) {
    for (const std::string& folder : excludedFolders)
        excludedPaths_.insert(standardizedPath(folder));
}

// The first unmet requirement is the answer: a rule that needs both home and Full Disk Access,
// with neither granted, reports needsHomeAccess.
std::optional<GroupStatus> CleanupEngine::precheck(const CleanupRule& rule, const AccessSnapshot& access) const {
    if (rule.needs(Requirement::rootHelper)) {
        if (access.helper == HelperAccess::unsupported) return GroupStatus{Status::unsupported};
        if (access.helper == HelperAccess::notInstalled) return GroupStatus{Status::needsHelper};
    }
    if (rule.needs(Requirement::home) && !access.homeGranted) return GroupStatus{Status::needsHomeAccess};
    if (rule.needs(Requirement::fullDisk) && !access.fullDiskGranted) return GroupStatus{Status::needsFullDiskAccess};
    // The user is asked for the temporary folder only if sessions may be found there; otherwise
    // the rule just says that there is nothing.
    if (rule.needs(Requirement::userTemp) && !access.userTempGranted)
        return GroupStatus{mayHaveClaudeSessions(home_, tempBase_) ? Status::needsTempAccess : Status::notFound};
    return {};
}

// Empty patterns mean that no name is skipped.
NamePatterns CleanupEngine::skippedNames(const CleanupRule& rule, const AccessSnapshot& access) const {
    return rule.appleFoldersNeedFullDisk && !access.fullDiskGranted ? rules_.appleNames : NamePatterns();
}

mac::Task<std::optional<CleanupScanResult>>
CleanupEngine::scan(AccessSnapshot access, std::function<void(const std::string&)> progress) const {
    // The engine is copied into the coroutine's parameters, which live as long as the task. A
    // coroutine that is a member would hold only a pointer to the engine.
    return run(*this, access, std::move(progress));
}

mac::Task<std::optional<CleanupScanResult>> CleanupEngine::run(CleanupEngine engine, AccessSnapshot access,
                                                               std::function<void(const std::string&)> progress) {
    const auto start = mac::ContinuousClock::now();
    const RuleSet& rules = engine.rules_;

    const RootsByRule roots = co_await mac::onWorker([&] {
        RootResolver resolver(engine.home_, engine.tempBase_);
        RootsByRule resolved;
        // Rules that fail the precheck get an entry too, as Claims and the loop below look up
        // every rule's id with at(), which throws when it is missing.
        for (const CleanupRule& rule : rules.rules)
            resolved[rule.id] =
                resolver.resolve(rule, !engine.precheck(rule, access), engine.skippedNames(rule, access));
        return resolved;
    });
    // Needs the folders of all rules before the first is scanned, or an early rule could list a
    // folder that a later one searches.
    Claims claims = co_await mac::onWorker([&] { return Claims(rules.rules, roots); });

    std::vector<CleanupGroup> groups;
    for (const CleanupRule& rule : rules.rules) {
        if (mac::isCancelled()) co_return std::nullopt;
        if (progress) progress(rule.title);
        auto group =
            co_await mac::onWorker([&] { return GroupScan(engine, access, rule, claims).run(roots.at(rule.id)); });
        if (!group) co_return std::nullopt;
        groups.push_back(std::move(*group));
    }

    CleanupScanResult result{.ownerTable = {rules.owners, engine.home_, rules.appleNames}};
    // Categories keep the order of the rule set, and groups that of the rules. A category without
    // groups stays in the result.
    for (const RuleCategory& category : rules.categories) {
        CleanupCategory found{category.id, category.title};
        for (CleanupGroup& group : groups)
            if (group.rule.category == category.id) found.groups.push_back(std::move(group));
        result.categories.push_back(std::move(found));
    }
    result.duration = mac::ContinuousClock::now() - start;
    co_return result;
}

} // namespace norvale
