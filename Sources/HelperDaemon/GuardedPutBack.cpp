#include "GuardedPutBack.h"

#include "Quarantine.h"
#include "TakenItems.h"

#include <Files/Path.h>
#include <Services/UserRights.h>

#include <algorithm>

namespace norvale {
namespace {

using Outcome = GuardedPutBack::Outcome;

constexpr unsigned writableByOthers = 0022;
constexpr int deepestFolder = 64;

/// From these the system starts programs, some of them as root.
bool isStartFolder(const std::string& folder) {
    static const PathList folders{"/Library/LaunchDaemons", "/Library/LaunchAgents", "/Library/PrivilegedHelperTools"};
    return std::ranges::any_of(folders, [&](const std::string& start) { return isSamePath(start, folder); });
}

/// Whether root owns the entry and all it holds, and nobody else can write to any of it. A link is never trusted, as it
/// may lead to what others can write.
bool belongsToRoot(const mac::OpenedFolder& folder, const std::string& name, int depth = 0) {
    auto status = folder.status(name);
    if (!status || status->owner != 0 || (status->permissions & writableByOthers) != 0 || depth > deepestFolder)
        return false;
    if (status->kind == mac::FileKind::file) return true;
    if (!status->isFolder() || status->isMountPoint) return false;
    auto inner = folder.openFolder(name);
    auto names = inner ? inner->names() : std::unexpected(inner.error());
    return names && std::ranges::all_of(
                        *names, [&](const std::string& entry) { return belongsToRoot(*inner, entry, depth + 1); });
}

Outcome outcomeOf(const std::expected<void, int>& moved) { return moved ? Outcome() : Outcome{.error = moved.error()}; }

Outcome moveOn(const mac::OpenedFolder& quarantine, const PutBack::ReadyItem& item) {
    const auto place = TakenItems::placeOf(quarantine, item.trashedName, item.destination);
    bool wasThere = place == mac::joined(item.folder, item.name);
    if (!wasThere || (isStartFolder(item.folder) && !belongsToRoot(quarantine, item.trashedName)))
        return {.problem = PutBackProblem::notAllowed};
    return outcomeOf(mac::moveExclusively(quarantine, item.trashedName, item.destination, item.name));
}

Outcome moveThroughQuarantine(const PutBack::ReadyItem& item, std::uint32_t uid) {
    auto quarantine = Quarantine::make(uid);
    if (!quarantine) return {.error = quarantine.error()};
    auto taken = mac::moveExclusively(item.trash, item.trashedName, quarantine->folder(), item.trashedName);
    if (!taken) return {.error = taken.error()};
    auto outcome = moveOn(quarantine->folder(), item);
    quarantine->giveBack(item.trash); // nothing, if it has gone on
    return outcome;
}

} // namespace

bool GuardedPutBack::isOpenToUser(const std::string& path, const mac::OpenedFolder& folder, std::uint32_t uid) {
    const auto status = folder.status();
    const bool isHis = status && status->owner == uid; // he can open it for himself at any time
    return !isStartFolder(path) && (isHis || mac::mayWrite(uid, folder));
}

Outcome GuardedPutBack::restore(const PutBackItem& item, const UserTrash& trash, std::uint32_t uid,
                                const PutBack::DestinationRule& isAllowed) {
    auto ready = PutBack::check(item, trash, isAllowed);
    if (!ready) return {.problem = ready.error()};
    return isOpenToUser(ready->folder, ready->destination, uid) ? outcomeOf(ready->move())
                                                                : moveThroughQuarantine(*ready, uid);
}

} // namespace norvale
