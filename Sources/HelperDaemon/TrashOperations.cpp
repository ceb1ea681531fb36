#include "TrashOperations.h"

#include "GuardedPutBack.h"
#include "HelperPaths.h"
#include "TakenItems.h"

#include <Data/CaseNames.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <HelperProtocol/Log.h>
#include <SafeDelete/SafeDeleter.h>
#include <SafeDelete/SystemItemRoots.h>
#include <SafeDelete/UserTrash.h>
#include <Services/UserRights.h>

#include <fmt/format.h>
#include <iterator>

namespace norvale {
namespace {

constexpr const char* noTrash = "Trash not available";

std::optional<UserTrash> trashOf(std::uint32_t uid, std::string_view job) {
    auto trash = UserTrash::of(uid);
    if (!trash) Log::helper.error(fmt::format("{} refused: no usable Trash for uid {}", job, uid));
    return trash;
}

bool isAdministrator(std::uint32_t uid, std::string_view job) {
    bool isOne = mac::isAdministrator(uid);
    if (!isOne) Log::helper.error(fmt::format("{} refused: uid {} is no administrator", job, uid));
    return isOne;
}

std::string countsOf(const DeletionReport& report) {
    return fmt::format("handled={} skipped={} failed={}", report.handledCount(), report.skippedCount(),
                       report.failedCount());
}

void append(std::vector<DeletionOutcome>& outcomes, std::vector<DeletionOutcome> more) {
    outcomes.insert(outcomes.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
}

/// Whether it is an app in "/Applications": the files of an app may be named like one, too, as "com.example.app".
bool isApp(const std::string& path) {
    return mac::extension(path) == "app" && ApplicationRoots::root(path, HelperPaths::applicationRoots()).has_value();
}

/// An item may go back only to where the helper would have been allowed to take it from.
bool isAllowedDestination(const std::string& destination) {
    const std::string path = standardizedPath(destination);
    if (isInAnyTree(path, HelperPaths::protectedTrees())) return false;
    if (isApp(path)) return ApplicationRoots::isRemovableApp(path, HelperPaths::applicationRoots());
    return SystemItemRoots::isRemovable(path, SystemItemRoots::roots());
}

/// What couldn't go back stays. Answers an error number for it.
std::expected<void, int> prepareWayBack(const mac::OpenedItem& item, std::uint32_t uid) {
    // A link may have led to where no app can go back to, or where the user himself can't look.
    const bool isInReach = mac::mayEnter(uid, item.folder) && (!isApp(item.path) || isAllowedDestination(item.path));
    if (!isInReach) return std::unexpected(mac::ErrorCode::notPermitted);
    // What lies where the user may write can be his own: it goes back without a note, and only as long as he may.
    const bool isOpen = GuardedPutBack::isOpenToUser(mac::parent(item.path), item.folder, uid);
    auto noted = isOpen ? std::expected<void, int>() : TakenItems::add(item);
    // Noting takes a while. A file that was saved anew meanwhile is another one, without a note.
    if (noted && !item.liesIn(item.folder, item.name)) return std::unexpected(mac::ErrorCode::noSuchFile);
    return noted;
}

std::optional<std::string> putBackItem(const PutBackItem& item, const UserTrash& trash, std::uint32_t uid) {
    auto [problem, error] = GuardedPutBack::restore(item, trash, uid, isAllowedDestination);
    if (problem) {
        std::string name(mac::caseName(*problem));
        Log::helper.info(fmt::format("Put back refused: {} ({})", item.original, name));
        return name;
    }
    if (error) {
        auto text = mac::errorText(*error);
        Log::helper.error(fmt::format("Put back failed: {} ({})", item.original, text));
        return text;
    }
    Log::helper.info(fmt::format("PUT-BACK {} FROM {}", item.original, item.trashed));
    return std::nullopt;
}

} // namespace

DeletionReport TrashOperations::empty(const HelperTrashEmptyRequest& request, std::uint32_t uid) {
    auto trash = trashOf(uid, "Trash empty");
    if (!trash) return DeletionReport::same(request.requests, DeletionResult::failure(0, noTrash), request.dryRun);
    SafeDeleter deleter(DeletionScope::UserTrash{trash->directory, uid}, {HelperPaths::logDirectory()},
                        HelperPaths::journal());
    Log::helper.info(
        fmt::format("Trash empty start: items={} dryRun={} uid={}", request.requests.size(), request.dryRun, uid));

    // Whatever Trash folder the request names, the item of that name in the user's own is meant.
    std::vector<DeletionOutcome> outcomes;
    std::vector<DeletionRequest> inTrash;
    for (const auto& item : request.requests) {
        auto name = mac::lastComponent(item.url);
        if (UserTrashRoots::isPlainName(name)) {
            inTrash.push_back({.url = mac::joined(trash->directory, name),
                               .root = trash->directory,
                               .mode = DeletionMode::remove,
                               .expectedBytes = item.expectedBytes});
        } else {
            outcomes.push_back({item, SkipReason::protectedPath, std::nullopt});
            deleter.writeOutcome(outcomes.back(), request.dryRun);
        }
    }
    auto report = deleter.deleteItems(inTrash, {.dryRun = request.dryRun});
    append(outcomes, std::move(report.outcomes));
    report.outcomes = std::move(outcomes);
    Log::helper.info("Trash empty done: " + countsOf(report));
    return report;
}

DeletionReport TrashOperations::moveIn(const HelperTrashRequest& request, std::uint32_t uid) {
    if (!isAdministrator(uid, "Uninstall trash"))
        return DeletionReport::same(request.requests, SkipReason::requiresAdmin, request.dryRun);
    auto trash = trashOf(uid, "Uninstall trash");
    if (!trash) return DeletionReport::same(request.requests, DeletionResult::failure(0, noTrash), request.dryRun);
    auto moveToTrash = [&](const mac::OpenedItem& item) -> std::expected<std::optional<std::string>, int> {
        if (auto ready = prepareWayBack(item, uid); !ready) return std::unexpected(ready.error());
        // Not held: if its user exchanges it in the Trash right then, nothing of his may come back as the item.
        auto moved = trash->moveIn({item.folder, item.name, item.path});
        if (!moved) return std::unexpected(moved.error());
        return *moved;
    };
    SafeDeleter apps(DeletionScope::Applications{HelperPaths::applicationRoots()}, HelperPaths::protectedTrees(),
                     HelperPaths::journal(), moveToTrash);
    SafeDeleter systemItems(DeletionScope::SystemItems{SystemItemRoots::roots()}, HelperPaths::protectedTrees(),
                            HelperPaths::journal(), moveToTrash);
    Log::helper.info(
        fmt::format("Uninstall trash start: items={} dryRun={} uid={}", request.requests.size(), request.dryRun, uid));

    DeletionReport report{.dryRun = request.dryRun};
    for (const auto& item : request.requests) {
        const auto& deleter = isApp(item.url) ? apps : systemItems;
        append(report.outcomes,
               deleter.deleteItems({item}, {.dryRun = request.dryRun, .runningApps = request.runningApps}).outcomes);
    }
    Log::helper.info("Uninstall trash done: " + countsOf(report));
    return report;
}

HelperPutBackReply TrashOperations::putBack(const HelperPutBackRequest& request, std::uint32_t uid) {
    if (!isAdministrator(uid, "Put back"))
        return {
            std::vector(request.items.size(), std::optional(std::string(mac::caseName(PutBackProblem::notAllowed))))};
    auto trash = trashOf(uid, "Put back");
    HelperPutBackReply reply;
    for (const auto& item : request.items)
        reply.errors.push_back(trash ? putBackItem(item, *trash, uid) : noTrash);
    return reply;
}

} // namespace norvale
