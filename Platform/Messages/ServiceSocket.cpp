/*
 * Connects a new close-on-exec Unix socket to a path and hands back a Descriptor that isn't open
 * on failure.
 */
#include "ServiceSocket.h"

#include <cerrno>
#include <sys/socket.h>
#include <sys/un.h>

namespace mac {

Descriptor connectToSocket(const std::string& path, int type) {
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    // The path needs room for a closing zero: of Linux's 108 bytes, 107 are left.
    if (path.size() >= sizeof(address.sun_path)) {
        errno = ENAMETOOLONG;
        return Descriptor();
    }
    path.copy(address.sun_path, path.size());
    Descriptor descriptor(socket(AF_UNIX, type | SOCK_CLOEXEC, 0));
    if (connect(descriptor.get(), reinterpret_cast<sockaddr*>(&address), sizeof(address)) != 0) return Descriptor();
    return descriptor;
}

} // namespace mac
