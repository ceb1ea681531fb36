/*
 * Moves an entry to a name that must be free, in one step where the file system can do it. Where
 * it can't, renameToFreeName checks the name and renames, while a lock in this program and a hold
 * on the target folder keep others that ask for them away. After a failure both ways compare what
 * lies at the target with the status taken before, since the move may have happened all the same.
 */
#include "ExclusiveRename.h"

#include "ErrorCodes.h"
#include "HeldFolder.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <mutex>
#include <thread>

namespace mac {
namespace {

using Result = std::expected<void, int>;

/// Other programs of this Mac move something here one after the other, too. None is waited for longer than a second.
std::expected<HeldFolder, int> waitForTurn(const OpenedFolder& folder) {
    using std::chrono::steady_clock;
    // A steady clock, so that setting the system's time neither shortens nor prolongs the wait.
    const auto end = steady_clock::now() + std::chrono::seconds(1);
    auto hold = HeldFolder::hold(folder, ".");
    // Only wouldBlock is worth another try. Any other error, as from a disk that can't hold
    // folders, goes back at once.
    while (hold == std::unexpected(ErrorCode::wouldBlock) && steady_clock::now() < end) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        hold = HeldFolder::hold(folder, ".");
    }
    return hold;
}

/// Whether the disk itself has said so. Any other error may only mean that a network disk's answer was lost.
bool isAnswer(int error) {
    constexpr int answers[] = {ErrorCode::noSuchFile, ErrorCode::fileExists, ErrorCode::notEmpty,
                               ErrorCode::isDirectory, ErrorCode::notDirectory};
    return std::ranges::count(answers, error) > 0;
}

Result renameToFreeName(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                        const std::string& newName) {
    static std::mutex oneAtATime;
    const std::lock_guard lock(oneAtATime);
    // The result isn't checked: without a hold the move goes on after the wait. It has to live
    // until the end of the function, as its destructor lets the folder go.
    const auto turn = waitForTurn(to);
    const auto taken = to.status(newName);
    if (taken) return std::unexpected(ErrorCode::fileExists);
    if (taken.error() != ErrorCode::noSuchFile) return std::unexpected(taken.error());
    // Has to be read before the rename, because afterwards the old name may be gone and there
    // would be nothing to compare with.
    const auto item = fileStatus(from.descriptor(), name);
    auto moved =
        systemResult(::renameat(from.descriptor().get(), name.c_str(), to.descriptor().get(), newName.c_str()));
    if (moved || isAnswer(moved.error())) return moved;
    const auto there = fileStatus(to.descriptor(), newName);
    // Without both sides nothing can be proved, so the rename's own error stands.
    if (!item || !there) return moved;
    // A network disk may have given it another number.
    const bool isItem = there->kind == item->kind && there->size == item->size && there->modified == item->modified;
    return isItem ? Result() : std::unexpected(ErrorCode::fileExists);
}

} // namespace

Result renameExclusively(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                         const std::string& newName) {
    const auto item = from.status(name);
    if (!item) return std::unexpected(item.error());
    auto moved = systemResult(
        ::renameat2(from.descriptor().get(), name.c_str(), to.descriptor().get(), newName.c_str(), RENAME_NOREPLACE));
    if (moved) return moved;
    // EINVAL is how renameat2 says that the file system doesn't know RENAME_NOREPLACE.
    if (moved.error() == ErrorCode::invalidArgument) moved = renameToFreeName(from, name, to, newName);
    // An error while the old name is still there is a real one. Only when that name is gone can
    // the move have been done, and then the identity from before must be found under the new name.
    if (moved || from.status(name) != std::unexpected(ErrorCode::noSuchFile)) return moved;
    const auto arrived = to.status(newName);
    return arrived && arrived->identity == item->identity ? Result() : moved;
}

} // namespace mac
