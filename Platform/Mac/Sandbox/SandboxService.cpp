/*
 * Forks a helper that opens folders on request over a socket pair. It shares the mount namespace
 * of the process that starts it, so what it mounts appears there too, even after that process has
 * given up its rights.
 */
#include "SandboxService.h"

#include <Files/ErrorCodes.h>
#include <Services/UnifiedLog.h>

#include <climits>
#include <cstdlib>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

namespace mac::sandbox {
namespace {

int open(const std::string& folder, SandboxMounts& mounts) {
    const auto opened = mounts.open(folder);
    if (opened) return 0;
    writeToSystemLog("sandbox", "access", SystemLogType::error, folder + " stays closed: " + errorText(opened.error()));
    return opened.error();
}

void serve(int app, SandboxMounts& mounts) {
    char path[PATH_MAX];
    // recv() gives 0 once no copy of the app's end is open, which is why the child closes its own.
    for (ssize_t size; (size = ::recv(app, path, sizeof path, 0)) > 0;) {
        // The closing zero is left out; a lone zero becomes an empty path, which is refused as an
        // invalid argument.
        const int error = open({path, static_cast<std::size_t>(size) - 1}, mounts);
        ::send(app, &error, sizeof error, MSG_NOSIGNAL);
    }
}

} // namespace

int startService(SandboxMounts& mounts) {
    int ends[2];
    if (::socketpair(AF_UNIX, SOCK_SEQPACKET, 0, ends) != 0) return -1;
    const pid_t child = ::fork();
    if (child < 0) return -1;
    if (child == 0) {
        ::close(ends[0]);
        if (::fork() == 0) serve(ends[1], mounts); // not the app's child, for whose end that would have to wait
        std::_Exit(EXIT_SUCCESS);
    }
    ::waitpid(child, nullptr, 0);
    ::close(ends[1]);
    return ends[0];
}

} // namespace mac::sandbox
