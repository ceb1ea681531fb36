#include "CopyingMove.h"

#include "ErrorCodes.h"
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
    if (to.status(newName)) return std::unexpected(ErrorCode::fileExists);
    const auto hidden = ".moving-" + Uuid::random().text();
    if (auto made = to.makeFolder(hidden); !made) return made;
    const auto place = to.openFolder(hidden);
    auto moved = place ? copyWhole(from, name, *place) : std::unexpected(place.error());
    if (moved) moved = moveExclusively(*place, name, to, newName);
    removeTree(to, hidden);
    if (!moved) return moved;

    // Out of the way in one step first: from now on there is the copy alone, whatever becomes of the rest.
    // A network disk may do it and say that it has failed, or say nothing more: then the copy may be the only one.
    if (auto aside = moveExclusively(from, name, from, hidden, held); !aside) {
        const auto original = from.status(hidden);
        if (original == std::unexpected(ErrorCode::noSuchFile) && from.status(name)) removeTree(to, newName);
        if (!original) return aside;
    }
    removeTree(from, hidden);
    return {};
}

} // namespace mac
