/*
 * Holds a folder through an exclusive flock on a descriptor opened for it alone.
 */
#include "HeldFolder.h"

#include "ErrorCodes.h"

#include <fcntl.h>
#include <sys/file.h>

namespace mac {

std::expected<HeldFolder, int> HeldFolder::hold(const OpenedFolder& folder, const std::string& name) {
    constexpr int folderItself = O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC;
    Descriptor held(::openat(folder.descriptor().get(), name.c_str(), folderItself));
    // LOCK_NB makes a taken folder fail at once; waiting is left to the caller.
    if (!held.isOpen() || ::flock(held.get(), LOCK_EX | LOCK_NB) != 0) return std::unexpected(errorCode());
    return HeldFolder(std::move(held));
}

HeldFolder::~HeldFolder() {
    if (descriptor_.isOpen()) ::flock(descriptor_.get(), LOCK_UN);
}

} // namespace mac
