/*
 * Puts trashed files back in two passes: every item is checked first, and files move only when the
 * whole batch passed. blocker and the anonymous-namespace restore both find the item's Trash
 * through trashHolding and both apply the caller's destination rule through ruleOf, so the check
 * and the move judge an item alike. putBack collects the outcome in a report. Once moving has
 * begun, a failed item neither stops the rest nor undoes the ones before it.
 */
#include "TrashRestorer.h"

#include "PutBack.h"
#include "TrashDisk.h"

#include <Data/CaseNames.h>
#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <Text/Localized.h>

#include <fmt/format.h>
#include <unistd.h>

namespace norvale {
namespace {

/// For the user; "%@" is the item.
std::string_view textOf(PutBackProblem problem) {
    switch (problem) {
    case PutBackProblem::notInTrash: return "“%@” is no longer in the Trash.";
    case PutBackProblem::notAllowed: return "“%@” can't be put back to its original place.";
    case PutBackProblem::destinationExists: return "Something named “%@” is already in its original place.";
    case PutBackProblem::folderMissing: return "The original folder of “%@” no longer exists.";
    case PutBackProblem::folderClosed: break;
    }
    return "Norvale has no access to the original folder of “%@”. Choose that folder with “Choose Folder…”, then put "
           "back again.";
}

// Both callers take an empty result to mean that the item is not in the Trash.
std::optional<UserTrash> trashHolding(const TrashedItem& item, const std::string& home) {
    return UserTrash::holding(item.trashed, home, ::getuid());
}

// The rule keeps a reference to the restorer, so it must not outlive it; here it is used within
// the same call.
PutBack::DestinationRule ruleOf(const TrashRestorer& restorer) {
    return [&restorer](const std::string& path) { return restorer.isAllowedDestination(path, restorer.home); };
}

std::optional<PutBackProblem> problemWith(const TrashedItem& item, const TrashRestorer& restorer) {
    auto trash = trashHolding(item, restorer.home);
    if (!trash || item.hasLeftTrash()) return PutBackProblem::notInTrash;
    // The comparison also holds when problem is empty, so an item without a problem leaves here
    // with nullopt.
    auto problem = PutBack::problem({item.original, item.trashed}, *trash, ruleOf(restorer));
    if (problem != PutBackProblem::notAllowed) return problem;
    // The rules refuse every place in a folder that they can't see, which explains nothing to the user.
    return PutBack::folderProblem(mac::parent(standardizedPath(item.original))).value_or(*problem);
}

/// The error's text, or nothing on success.
std::optional<std::string> restore(const TrashedItem& item, const TrashRestorer& restorer) {
    auto trash = trashHolding(item, restorer.home);
    // Asked again although blockers has just asked: a file can leave the Trash between the check
    // and its own turn.
    if (!trash || item.hasLeftTrash()) return mac::errorText(mac::ErrorCode::noSuchFile);
    return PutBack::restore({item.original, item.trashed}, *trash, ruleOf(restorer));
}

} // namespace

std::optional<std::string> TrashRestorer::blocker(const TrashedItem& item) const {
    auto problem = problemWith(item, *this);
    if (!problem) return std::nullopt;
    auto name = mac::lastComponent(item.original);
    // problemWith gives notInTrash both for a path that no Trash holds and for a file that has
    // since left it; this second lookup lets the log tell them apart.
    bool isInNoTrash = !trashHolding(item, home);
    log.info(fmt::format("Put back check: {}: {}", name, isInNoTrash ? "not in the Trash" : mac::caseName(*problem)));
    return mac::localized(textOf(*problem), name);
}

std::vector<std::string> TrashRestorer::blockers(const std::vector<TrashedItem>& items) const {
    // A missing disk gives one text for the whole batch, without checking single items.
    if (auto disk = missingDisk(items)) return {missingDiskText(*disk)};
    std::vector<std::string> texts;
    for (const auto& item : items)
        if (auto text = blocker(item)) texts.push_back(*text);
    return texts;
}

TrashRestoreReport TrashRestorer::putBack(const std::vector<TrashedItem>& items) const {
    TrashRestoreReport report{.blocked = blockers(items)};
    if (!report.blocked.empty()) {
        log.info(fmt::format("Put back blocked: {} of {}", report.blocked.size(), items.size()));
        return report;
    }
    // With three items of which the second fails, the first and third are still moved, and the log
    // says restored=2/3 failed=1.
    for (const auto& item : items) {
        if (auto reason = restore(item, *this)) {
            report.failed.push_back({mac::lastComponent(item.original), *reason});
            log.error(fmt::format("Put back failed: {} ({})", item.original, *reason));
        } else {
            report.restored.push_back(item);
            if (note) note(fmt::format("PUT-BACK {} FROM {}", item.original, item.trashed));
        }
    }
    log.info(
        fmt::format("Put back: restored={}/{} failed={}", report.restored.size(), items.size(), report.failed.size()));
    return report;
}

} // namespace norvale
