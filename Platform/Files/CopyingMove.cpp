#include "CopyingMove.h"

#include "ErrorCodes.h"
#include "HeldFolder.h"
#include "Trash.h"
#include "TreeCopy.h"

#include <Data/Uuid.h>
#include <algorithm>
#include <chrono>
#include <ctime>
#include <fcntl.h>
#include <ranges>
#include <thread>
#include <unistd.h>

namespace mac {
namespace {

/// What a disk has only in memory is lost when it is pulled out.
std::expected<void, int> writeDisk(const OpenedFolder& folder) {
    const Descriptor disk(::openat(folder.descriptor().get(), ".", O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    return systemResult(disk.isOpen() ? ::syncfs(disk.get()) : -1);
}

std::expected<void, int> copyWhole(const OpenedFolder& from, const std::string& name, const OpenedFolder& place) {
    if (auto copied = copyTree(from, name, place); !copied) return copied;
    if (auto written = writeDisk(place); !written) return written;
    return isSameTree(from, place, name) ? std::expected<void, int>() : std::unexpected(ErrorCode::busy);
}

/// The system's clock that files are dated by. On a busy virtual machine it may stand still for longer than usual.
std::pair<std::time_t, long> fileClock() {
    std::timespec time{};
    ::clock_gettime(CLOCK_REALTIME_COARSE, &time);
    return {time.tv_sec, time.tv_nsec};
}

/// What is saved twice with one date looks unchanged. Linux before 6.13 gives a new one only every few milliseconds,
/// sticks and network disks may do so once in a second, or two. Their clocks may be fast, but later dates are those of
/// an archive.
void waitForNextDate(const std::vector<std::int64_t>& state) {
    using namespace std::chrono_literals;
    const auto isRecent = [now = std::time(nullptr)](auto seconds) { return seconds > now - 2 && seconds <= now + 60; };
    const auto isWhole = [&](auto seconds, auto nanoseconds) { return isRecent(seconds) && nanoseconds == 0; };
    if (std::ranges::adjacent_find(state, isWhole) != state.end())
        std::this_thread::sleep_for(2s);
    else if (std::ranges::any_of(state, isRecent))
        for (const auto last = fileClock(); fileClock() == last;)
            std::this_thread::sleep_for(20ms);
}

/// Whether somebody may have saved something in it right before it was hidden. That itself has changed the first date.
bool hasChanged(const OpenedFolder& folder, const std::string& hidden, const std::vector<std::int64_t>& state) {
    const auto now = stateOfTree(folder, hidden);
    return !now || !std::ranges::equal(*now | std::views::drop(2), state | std::views::drop(2));
}

/// Whether the original surely stays. After any other error, a network disk may have moved it all the same, or do it
/// yet: then the copy is the only one.
bool isRefusal(int error) {
    constexpr int refusals[] = {ErrorCode::busy,          ErrorCode::accessDenied,   ErrorCode::notPermitted,
                                ErrorCode::crossDevice,   ErrorCode::readOnlyVolume, ErrorCode::noSpace,
                                ErrorCode::quotaExceeded, ErrorCode::notSupported,   ErrorCode::notImplemented};
    return std::ranges::count(refusals, error) > 0;
}

} // namespace

std::expected<void, int> moveByCopying(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                                       const std::string& newName, const Descriptor* held) {
    const auto found = from.hold(name);
    if (!found) return std::unexpected(found.error());
    if (to.status(newName)) return std::unexpected(ErrorCode::fileExists);
    const auto state = stateOfTree(from, name);
    if (!state) return std::unexpected(state.error());
    waitForNextDate(*state);
    const auto hidden = ".moving-" + Uuid::random().text();
    if (auto made = to.makeFolder(hidden); !made) return made;
    const auto hold = HeldFolder::hold(to, hidden); // so that it isn't deleted with the rest of a Trash
    const auto place = to.openFolder(hidden);
    auto moved = place ? copyWhole(from, name, *place) : std::unexpected(place.error());
    const auto copy = moved ? place->hold(name) : std::unexpected(moved.error());
    moved = copy ? moveExclusively(*place, name, to, newName) : std::unexpected(copy.error());
    if (moved) moved = writeDisk(*place);
    // After a lost answer, another's item may have the name: the copy has arrived only if it has left its own folder.
    // Some network disks go on to show it there, but they remove no folder that holds it.
    if (moved && place->status(name) != std::unexpected(ErrorCode::noSuchFile)) moved = to.removeFolder(hidden);
    removeTree(to, hidden);
    if (!moved) return moved;

    // Out of the way in one step first: from now on there is the copy alone, whatever becomes of the rest.
    const OpenedItem original{from, name, name, held ? held : &*found};
    const bool isUnchanged = original.liesIn(from, name) && stateOfTree(from, name) == state;
    auto gone = isUnchanged ? hide(original, hidden) : std::unexpected(ErrorCode::busy); // somebody works on it
    if (!gone && original.liesIn(from, hidden)) gone = {};
    if (gone && hasChanged(from, hidden, *state))
        gone = std::unexpected(showAgain(original, hidden) ? ErrorCode::busy : ErrorCode::inputOutput);
    if (!gone) {
        const bool isThere = from.status(hidden) == std::unexpected(ErrorCode::noSuchFile) && from.status(name);
        if (isRefusal(gone.error()) && isThere && hide({to, newName, newName, &*copy}, hidden)) removeTree(to, hidden);
        return gone;
    }
    removeTree(from, hidden);
    return {};
}

} // namespace mac
