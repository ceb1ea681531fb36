/*
 * Opens either end of a local packet socket and passes JSON over it. Packets keep their bounds, so
 * one recv() takes one whole message and no length needs to be sent.
 */
#include "RequestSocket.h"

#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

namespace mac::launchd {
namespace {

constexpr sockaddr_un address{.sun_family = AF_UNIX, .sun_path = "/private/var/run/launchd"};
// A longer packet arrives cut off at this size, since recv() drops the rest of it.
constexpr size_t longestMessage = 128 * 1024;

const sockaddr* anyAddress() { return reinterpret_cast<const sockaddr*>(&address); }

} // namespace

int listenForRequests() {
    int listener = socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0);
    // A socket file left by an earlier run would make bind() fail.
    unlink(address.sun_path);
    if (bind(listener, anyAddress(), sizeof(address)) != 0 || chmod(address.sun_path, 0666) != 0 ||
        listen(listener, 64) != 0) {
        close(listener);
        return -1;
    }
    return listener;
}

int connectForRequests() {
    int connection = socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0);
    if (connect(connection, anyAddress(), sizeof(address)) == 0) return connection;
    close(connection);
    return -1;
}

std::expected<Json, std::string> receiveJson(int socket) {
    std::string bytes(longestMessage, '\0');
    ssize_t size = recv(socket, bytes.data(), bytes.size(), 0);
    // 0 means that the other end has closed; a timeout set on the socket gives -1.
    if (size <= 0) return std::unexpected("no message");
    bytes.resize(static_cast<size_t>(size));
    return decode(bytes);
}

bool sendJson(int socket, const Json& json) {
    std::string bytes = encodeCompact(json);
    // Without MSG_NOSIGNAL, a partner that has already gone would end this process with SIGPIPE.
    return send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(bytes.size());
}

} // namespace mac::launchd
