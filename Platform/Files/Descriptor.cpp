/*
 * Reaches open files by their links in /proc/self/fd, which are good only while the descriptor is
 * open, and opens files without changing their access date where that is permitted.
 */
#include "Descriptor.h"

#include <cerrno>
#include <climits>
#include <fcntl.h>

namespace mac {

std::string pathTo(const Descriptor& file) { return "/proc/self/fd/" + std::to_string(file.get()); }

std::string pathOf(const Descriptor& file) {
    char path[PATH_MAX];
    const auto size = ::readlink(pathTo(file).c_str(), path, sizeof path);
    // readlink adds no closing zero, so its count sets the length; a failure, -1, gives an empty
    // string.
    return std::string(path, static_cast<std::size_t>(std::max<ssize_t>(size, 0)));
}

Descriptor openKeepingAccessDate(const std::string& path, int flags) {
    Descriptor file(::open(path.c_str(), flags | O_NOATIME));
    // Only the owner of a file may ask for O_NOATIME.
    return file.isOpen() || errno != EPERM ? std::move(file) : Descriptor(::open(path.c_str(), flags));
}

} // namespace mac
