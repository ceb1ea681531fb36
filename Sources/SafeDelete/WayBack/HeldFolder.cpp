/*
 * Opens a folder inside the Trash and locks it with flock, which lasts as long as the object does.
 */
#include "HeldFolder.h"

#include <Files/ErrorCodes.h>

#include <fcntl.h>
#include <sys/file.h>

namespace norvale {

std::expected<HeldFolder, int> HeldFolder::hold(const mac::OpenedFolder& trash, const std::string& name) {
    constexpr int folderItself = O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC;
    // A link or a plain file fails to open here, so what gets locked is a real folder.
    mac::Descriptor folder(::openat(trash.descriptor().get(), name.c_str(), folderItself));
    if (!folder.isOpen() || ::flock(folder.get(), LOCK_EX | LOCK_NB) != 0) return std::unexpected(mac::errorCode());
    return HeldFolder(std::move(folder));
}

HeldFolder::~HeldFolder() {
    if (folder_.isOpen()) ::flock(folder_.get(), LOCK_UN);
}

} // namespace norvale
