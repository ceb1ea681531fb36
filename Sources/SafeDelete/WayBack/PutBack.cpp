/*
 * Puts an item from the Trash back in its old place without replacing anything. Everything goes
 * through check, which looks at the Trash, then at the rule, then at the destination, and answers
 * a ReadyItem with both folders open. The move then works on these open folders and not on paths,
 * so a folder swapped in the meantime doesn't redirect it. problem, move and restore differ only
 * in what they make of that answer.
 */
#include "PutBack.h"

#include "PathCoding.h"

#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>

namespace norvale {
namespace {

using Problem = std::unexpected<PutBackProblem>;

/// The system's own links lead from "/var" to "/private/var" and so on; rules know such places by their short names.
std::string withoutPrivate(const std::string& path) {
    // "/private/var/a" becomes "/var/a", while "/private/other" stays as it is.
    constexpr std::string_view prefix = "/private";
    for (std::string_view folder : {"/private/var", "/private/tmp", "/private/etc"})
        if (isSameOrInside(path, folder)) return path.substr(prefix.size());
    return path;
}

/// Whether the item may also lie where the links in the path lead, so that none of them opens a way around the rule.
bool isAllowedInRealFolder(const std::string& realFolder, const std::string& path,
                           const PutBack::DestinationRule& isAllowed) {
    auto realPath = mac::joined(realFolder, mac::lastComponent(path));
    // The same path needs no second question. For "/var/a", which really is "/private/var/a", the
    // rule is asked about the long form and then the short one, and one yes is enough.
    return realPath == path || isAllowed(realPath) || isAllowed(withoutPrivate(realPath));
}

/// A program that was ended by force while it deleted the folder has left the rest hidden: that gets its name back.
std::expected<mac::HeldFolder, int> holdFolder(const mac::OpenedFolder& trash, const std::string& name) {
    auto hold = mac::HeldFolder::hold(trash, name);
    // Only a missing name leads to the search for the hidden one. A folder held by somebody else
    // is answered as such.
    if (hold != std::unexpected(mac::ErrorCode::noSuchFile)) return hold;
    const auto hidden = UserTrash::nameWhileDeleted(name);
    hold = mac::HeldFolder::hold(trash, hidden);
    // The hidden folder is locked before it is renamed, so one whose deletion is still running
    // keeps its hidden name. Should the rename fail, check finds nothing under the old name and
    // answers notInTrash.
    if (hold) (void)mac::moveExclusively(trash, hidden, trash, name, &hold->descriptor());
    return hold;
}

/// What the system would say about a move that runs into the problem.
int errorCode(PutBackProblem problem) {
    // A missing item and a missing folder give the same error number, so callers of move can't
    // tell them apart.
    switch (problem) {
    case PutBackProblem::notAllowed: return mac::ErrorCode::notPermitted;
    case PutBackProblem::destinationExists: return mac::ErrorCode::fileExists;
    case PutBackProblem::folderClosed: return mac::ErrorCode::accessDenied;
    case PutBackProblem::notInTrash:
    case PutBackProblem::folderMissing: break;
    }
    return mac::ErrorCode::noSuchFile;
}

/// What it means that the folder can't be asked or opened.
PutBackProblem problemOfFolder(int error) {
    bool isGone = error == mac::ErrorCode::noSuchFile || error == mac::ErrorCode::notDirectory;
    return isGone ? PutBackProblem::folderMissing : PutBackProblem::folderClosed;
}

} // namespace

// The rule is asked before the destination is looked at, so a path that isn't allowed gets
// notAllowed whether or not something lies there.
std::expected<PutBack::ReadyItem, PutBackProblem> PutBack::check(const PutBackItem& item, const UserTrash& trash,
                                                                 const DestinationRule& isAllowed) {
    auto trashedName = mac::lastComponent(standardizedPath(item.trashed));
    auto folder = trash.open();
    if (!folder || !trash.holds(item.trashed)) return Problem(PutBackProblem::notInTrash);
    auto hold = holdFolder(*folder, trashedName);
    // Only a lock held by somebody else stops it. A plain file can't be held as a folder and goes
    // on without a hold.
    const bool isBeingDeleted = hold == std::unexpected(mac::ErrorCode::wouldBlock);
    // The status has to be asked after holdFolder, which may just have given the folder its name
    // back.
    if (isBeingDeleted || !folder->status(trashedName)) return Problem(PutBackProblem::notInTrash);
    if (!isAllowed(item.original)) return Problem(PutBackProblem::notAllowed);

    auto path = standardizedPath(item.original);
    // An early answer for the user only. Something may still appear there later, and then the
    // exclusive move fails.
    if (mac::fileStatus(path)) return Problem(PutBackProblem::destinationExists);
    if (auto problem = folderProblem(mac::parent(path))) return Problem(*problem);
    // The links are resolved once. The rule is asked about this result and the same result is
    // opened below, so the folder checked and the folder used are one.
    auto realFolder = mac::realPath(mac::parent(path));
    if (!realFolder) return Problem(problemOfFolder(realFolder.error()));
    if (!isAllowedInRealFolder(*realFolder, path, isAllowed)) return Problem(PutBackProblem::notAllowed);
    auto destination = mac::OpenedFolder::open(*realFolder);
    if (!destination) return Problem(problemOfFolder(destination.error()));
    // The hold goes along with the item, so that the lock lasts until the move is over.
    return ReadyItem{std::move(*folder),       trashedName,
                     std::move(*destination),  *realFolder,
                     mac::lastComponent(path), hold ? std::optional(std::move(*hold)) : std::nullopt};
}

std::expected<void, int> PutBack::ReadyItem::move() const {
    return mac::moveExclusively(trash, trashedName, destination, name);
}

std::optional<PutBackProblem> PutBack::folderProblem(const std::string& folder) {
    auto status = mac::fileStatus(folder);
    if (!status) return problemOfFolder(status.error());
    // A file in the folder's place counts as a missing folder.
    return status->isFolder() ? std::nullopt : std::optional(PutBackProblem::folderMissing);
}

// Drops the ready item at once, and the lock with it, so the answer holds for this moment only.
// Asking can change the disk: check may give a hidden folder its name back.
std::optional<PutBackProblem> PutBack::problem(const PutBackItem& item, const UserTrash& trash,
                                               const DestinationRule& isAllowed) {
    auto ready = check(item, trash, isAllowed);
    if (ready) return std::nullopt;
    return ready.error();
}

std::expected<void, int> PutBack::move(const PutBackItem& item, const UserTrash& trash,
                                       const DestinationRule& isAllowed) {
    // Has to live until the move returns, since it owns the open folders and the lock.
    auto ready = check(item, trash, isAllowed);
    if (!ready) return std::unexpected(errorCode(ready.error()));
    return ready->move();
}

std::optional<std::string> PutBack::restore(const PutBackItem& item, const UserTrash& trash,
                                            const DestinationRule& isAllowed) {
    auto moved = move(item, trash, isAllowed);
    if (moved) return std::nullopt;
    return mac::errorText(moved.error());
}

mac::Json PutBackItem::toJson() const { return {{"original", encodePath(original)}, {"trashed", encodePath(trashed)}}; }

std::expected<PutBackItem, std::string> PutBackItem::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(PutBackItem{
        .original = requiredPath(fields, "original"),
        .trashed = requiredPath(fields, "trashed"),
    });
}

} // namespace norvale
