#include "CopyingMove.h"

#include "ErrorCodes.h"
#include "HeldFolder.h"
#include "Trash.h"
#include "TreeCopy.h"

#include <Data/Uuid.h>
#include <fcntl.h>
#include <unistd.h>

namespace mac {
namespace {

std::expected<void, int> copyWhole(const OpenedFolder& from, const std::string& name, const OpenedFolder& place) {
    const auto state = stateOfTree(from, name);
    if (!state) return std::unexpected(state.error());
    if (auto copied = copyTree(from, name, place); !copied) return copied;
    const Descriptor disk(::openat(place.descriptor().get(), ".", O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (::syncfs(disk.get()) != 0) return std::unexpected(errorCode());
    const bool isWhole = stateOfTree(from, name) == state && isSameTree(from, place, name);
    return isWhole ? std::expected<void, int>() : std::unexpected(ErrorCode::busy); // somebody works on it
}

} // namespace

std::expected<void, int> moveByCopying(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                                       const std::string& newName, const Descriptor* held) {
    const auto found = from.hold(name);
    if (!found) return std::unexpected(found.error());
    if (to.status(newName)) return std::unexpected(ErrorCode::fileExists);
    const auto hidden = ".moving-" + Uuid::random().text();
    if (auto made = to.makeFolder(hidden); !made) return made;
    const auto hold = HeldFolder::hold(to, hidden); // so that it isn't deleted with the rest of a Trash
    const auto place = to.openFolder(hidden);
    auto moved = place ? copyWhole(from, name, *place) : std::unexpected(place.error());
    const auto copy = moved ? place->hold(name) : std::unexpected(moved.error());
    moved = copy ? moveExclusively(*place, name, to, newName) : std::unexpected(copy.error());
    removeTree(to, hidden);
    if (!moved) return moved;

    // Out of the way in one step first: from now on there is the copy alone, whatever becomes of the rest.
    const OpenedItem original{from, name, name, held ? held : &*found};
    if (auto gone = hide(original, hidden); !gone && !original.liesIn(from, hidden)) {
        // A network disk may say that it has failed, or nothing more, and have done it: then the copy is the only one.
        const bool isThere = from.status(hidden) == std::unexpected(ErrorCode::noSuchFile) && from.status(name);
        if (isThere && hide({to, newName, newName, &*copy}, hidden)) removeTree(to, hidden);
        return gone;
    }
    removeTree(from, hidden);
    return {};
}

} // namespace mac
