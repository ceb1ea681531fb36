#include "SystemNotification.h"

#include "MessageConnection.h"
#include "ServiceSocket.h"

#include <cerrno>
#include <sys/socket.h>

namespace mac {

/// A notification is a connection to the service of its name: launchd starts the program that listens.
std::uint32_t postSystemNotification(std::string_view name) {
    constexpr std::uint32_t failed = 1000000;
    if (connectToSocket(ServiceAddress::system(std::string(name)).socket, SOCK_STREAM).isOpen()) return 0;
    return errno == ENOENT || errno == ECONNREFUSED ? 0 : failed;
}

} // namespace mac
