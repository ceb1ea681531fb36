#include "GuardedPutBack.h"

#include "HelperPaths.h"
#include "TakenItems.h"

#include <Data/Uuid.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <Files/Trash.h>
#include <HelperProtocol/Log.h>
#include <Services/UserRights.h>

#include <algorithm>
#include <fmt/format.h>

namespace norvale {
namespace {

constexpr unsigned writableByOthers = 0022;
constexpr int deepestFolder = 64;

/// From these the system starts programs, some of them as root.
bool isStartFolder(const std::string& folder) {
    static const PathList folders{"/Library/LaunchDaemons", "/Library/LaunchAgents", "/Library/PrivilegedHelperTools"};
    return std::ranges::any_of(folders, [&](const std::string& start) { return isSamePath(start, folder); });
}

/// The folder that an item goes back to, without links.
std::expected<std::string, int> destinationFolder(const PutBackItem& item) {
    return mac::realPath(mac::parent(standardizedPath(item.original)));
}

/// A folder for one item that only root can enter. It is removed, once empty, with its owner.
class Quarantine {
public:
    static std::expected<Quarantine, int> make() {
        auto parent = mac::OpenedFolder::open(HelperPaths::logDirectory());
        if (!parent) return std::unexpected(parent.error());
        Quarantine made(std::move(*parent), "PutBack-" + mac::Uuid::random().text());
        if (auto done = made.parent_.makeFolder(made.name_); !done) return std::unexpected(done.error());
        auto folder = made.parent_.openFolder(made.name_);
        if (!folder) return std::unexpected(folder.error());
        auto status = folder->status();
        if (!status || status->owner != 0 || (status->permissions & 0077) != 0)
            return std::unexpected(mac::ErrorCode::notPermitted);
        made.folder_ = std::move(*folder);
        return made;
    }

    Quarantine(Quarantine&&) = default;
    ~Quarantine() {
        if (!name_.empty()) (void)parent_.removeFolder(name_);
    }

    const mac::OpenedFolder& folder() const { return *folder_; }
    std::string path() const { return mac::joined(HelperPaths::logDirectory(), name_); }

private:
    Quarantine(mac::OpenedFolder parent, std::string name) : parent_(std::move(parent)), name_(std::move(name)) {}

    mac::OpenedFolder parent_;
    std::string name_;
    std::optional<mac::OpenedFolder> folder_;
};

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

GuardedPutBack::Outcome failure(int code) { return {.failure = mac::errorText(code)}; }

GuardedPutBack::Outcome moveOn(const Quarantine& quarantine, const std::string& name, const PutBackItem& item) {
    auto path = destinationFolder(item);
    if (!path) return failure(path.error());
    auto newName = mac::lastComponent(standardizedPath(item.original));
    if (TakenItems::placeOf(mac::joined(quarantine.path(), name)) != mac::joined(*path, newName) ||
        (isStartFolder(*path) && !belongsToRoot(quarantine.folder(), name)))
        return {.isRefused = true};
    auto folder = mac::OpenedFolder::open(*path);
    if (!folder) return failure(folder.error());
    auto moved = mac::moveExclusively(quarantine.folder(), name, *folder, newName);
    return moved ? GuardedPutBack::Outcome() : failure(moved.error());
}

} // namespace

bool GuardedPutBack::isNeeded(const PutBackItem& item, std::uint32_t uid) {
    auto folder = destinationFolder(item);
    return !folder || isStartFolder(*folder) || !mac::mayWrite(uid, *folder);
}

GuardedPutBack::Outcome GuardedPutBack::restore(const PutBackItem& item, const UserTrash& trash) {
    auto name = mac::lastComponent(standardizedPath(item.trashed));
    auto from = trash.open();
    if (!from) return failure(from.error());
    auto quarantine = Quarantine::make();
    if (!quarantine) return failure(quarantine.error());
    if (auto moved = mac::moveExclusively(*from, name, quarantine->folder(), name); !moved)
        return failure(moved.error());

    auto outcome = moveOn(*quarantine, name, item);
    if (!outcome.isRefused && !outcome.failure) return outcome;
    auto back = mac::moveUnderFreeName({quarantine->folder(), name, item.trashed}, *from);
    if (!back)
        Log::helper.error(fmt::format("Put back: the item stays in {} ({})", mac::joined(quarantine->path(), name),
                                      mac::errorText(back.error())));
    return outcome;
}

} // namespace norvale
