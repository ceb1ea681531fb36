/*
 * Decides whether a request may be carried out, and later opens exactly the item that passed.
 * Checking starts with rules on the path's text, goes on to where the item really lies, and
 * records the identity of its folder and the status of the item. Opening compares both with what
 * is on the disk by then, so a swap between the two steps ends in a refusal. The first test that
 * fails gives the reason.
 */
#include "CheckedItem.h"

#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>

namespace norvale {
namespace {

using Skipped = std::unexpected<SkipReason>;

// With `contentsOnly` the request must name the root itself; without it, the root is refused and
// only what lies below passes.
bool isInsideRoot(const DeletionRequest& request, const std::string& path, const std::string& root) {
    return request.contentsOnly ? isSamePath(path, root) : isStrictlyInside(path, root);
}

/// The item's path with every link resolved but its own.
std::expected<std::string, SkipReason> realPathOf(const std::string& path, const std::string& realRoot) {
    // Only the parent is resolved: if the item is a link, the link is meant and not its target. A
    // parent that leads out of the real root is refused.
    auto folder = mac::realPath(mac::parent(path));
    if (!folder || !isSameOrInside(*folder, realRoot)) return Skipped(SkipReason::symlinkedPath);
    return mac::joined(*folder, mac::lastComponent(path));
}

} // namespace

DeletionResult changedMeanwhile() {
    return DeletionResult::failure(mac::ErrorCode::busy, "folder changed while it was being removed");
}

DeletionResult notOpened(int error) {
    if (error == mac::ErrorCode::tooManyLinks) return SkipReason::symlinkedPath;
    if (error == mac::ErrorCode::noSuchFile) return SkipReason::notFound;
    return DeletionResult::failure(error);
}

std::string CheckedItem::path() const { return mac::joined(folder, name); }

std::expected<CheckedItem, SkipReason> CheckedItem::check(const SafeDeleter& deleter, const DeletionRequest& request,
                                                          const SafeDeleter::MountPoints& mounts) {
    const auto& scope = deleter.scope;
    auto path = standardizedPath(request.url), root = standardizedPath(request.root);
    if (!path.starts_with('/') || scope.isProtected(request.url, deleter.extraTrees))
        return Skipped(SkipReason::protectedPath);
    if (!isInsideRoot(request, path, root)) return Skipped(SkipReason::outsideRoot);

    auto status = mac::fileStatus(path);
    if (!status) return Skipped(SkipReason::notFound);

    auto realRoot = mac::realPath(root);
    if (!realRoot || !scope.allowsRealRoot(*realRoot, request.root)) return Skipped(SkipReason::symlinkedPath);
    if (request.contentsOnly && !status->isFolder()) return Skipped(SkipReason::rootNotDirectory);
    auto realPath = request.contentsOnly ? *realRoot : realPathOf(path, *realRoot);
    if (!realPath) return Skipped(realPath.error());
    if (scope.refusesLinkedFolders() && !isSamePath(*realPath, path)) return Skipped(SkipReason::symlinkedPath);
    // The rules are asked again for the real place, since an allowed path may lead through a link
    // into a protected one.
    if (scope.protectsRealItem(*realPath, *realRoot, deleter.extraTrees)) return Skipped(SkipReason::symlinkedPath);

    // Without the list, a volume mounted inside the item would go unnoticed, so nothing passes.
    if (!mounts) return Skipped(SkipReason::mountCheckFailed);
    if (SafeDeleter::containsMountPoint(*realPath, *mounts)) return Skipped(SkipReason::containsMountPoint);

    auto folder = mac::parent(*realPath);
    auto folderStatus = mac::fileStatus(folder);
    if (!folderStatus) return Skipped(SkipReason::notFound);
    return CheckedItem{folder, mac::lastComponent(*realPath), folderStatus->identity(), *status};
}

std::expected<HeldItem, DeletionResult> CheckedItem::open() const {
    using Refused = std::unexpected<DeletionResult>;
    auto opened = mac::OpenedFolder::open(folder);
    if (!opened) return Refused(notOpened(opened.error()));
    auto folderNow = opened->status();
    // The path may lead to another folder by now; only the identity tells.
    if (!folderNow || folderNow->identity != folderIdentity) return Refused(changedMeanwhile());

    auto file = opened->hold(name);
    // Looked up in the opened folder, not by the full path, so later changes further up don't
    // matter.
    if (!file) return Refused(notOpened(file.error()));
    auto now = mac::plainFileStatus(*file);
    if (!now) return Refused(DeletionResult::failure(now.error()));
    if (now->isOfSameFile(status)) return HeldItem{std::move(*opened), std::move(*file), *now};
    return Refused(now->isLink() ? SkipReason::symlinkedPath : changedMeanwhile());
}

} // namespace norvale
