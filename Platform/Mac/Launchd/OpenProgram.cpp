/*
 * Starts a program as a given user and tells whether that worked. The child writes an errno into a
 * pipe if it can't become the program; if it can, exec closes the pipe and the parent reads
 * nothing.
 */
#include "OpenProgram.h"

#include <Services/Spawn.h>

#include <cerrno>
#include <fcntl.h>
#include <grp.h>
#include <pwd.h>
#include <sys/prctl.h>
#include <unistd.h>

namespace mac::launchd {
namespace {

/// Returns only when that fails, with an errno.
int become(const std::vector<std::string>& command, const passwd& user) {
    ::setsid();
    // The user changes last, since the groups need user 0's rights. After the prctl() call,
    // set-user-ID programs give the child no further rights.
    if (::initgroups(user.pw_name, user.pw_gid) != 0 || ::setgid(user.pw_gid) != 0 || ::setuid(user.pw_uid) != 0 ||
        ::prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0) != 0)
        return errno;
    return becomeProgram(command.front(), {command.begin() + 1, command.end()});
}

} // namespace

int openProgram(const std::vector<std::string>& command, uid_t user) {
    const passwd* person = ::getpwuid(user);
    int failure[2]; // closed by the program's start
    if (!person) return EINVAL;
    if (::pipe2(failure, O_CLOEXEC) != 0) return errno;
    const pid_t child = ::fork();
    if (child == 0) {
        const int reason = become(command, *person);
        (void)!::write(failure[1], &reason, sizeof reason);
        ::_exit(1);
    }
    // Keeps this value when the read finds the pipe closed. The parent closes its own writing end
    // first, or that read would never end.
    int error = child < 0 ? errno : 0;
    ::close(failure[1]);
    (void)!::read(failure[0], &error, sizeof error);
    ::close(failure[0]);
    return error;
}

} // namespace mac::launchd
