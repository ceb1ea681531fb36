/*
 * Ties a process number to a pidfd, so that what /proc says under that number is believed only
 * while the process lives.
 */
#include "PeerProcess.h"

#include <fcntl.h>
#include <poll.h>
#include <string>
#include <sys/stat.h>
#include <sys/syscall.h>

namespace mac {

PeerProcess::PeerProcess(pid_t process) :
    process_(process), handle_(static_cast<int>(syscall(SYS_pidfd_open, process, 0))) {}

bool PeerProcess::isAlive() const {
    pollfd end{handle_.get(), POLLIN, 0};
    return handle_.isOpen() && poll(&end, 1, 0) == 0;
}

Descriptor PeerProcess::openProgram() const {
    Descriptor program(open(("/proc/" + std::to_string(process_) + "/exe").c_str(), O_RDONLY | O_CLOEXEC));
    // Asked after the open: if the process lives now, the number was its own all along, and the
    // path can't have led to a successor's program.
    return isAlive() ? std::move(program) : Descriptor();
}

bool PeerProcess::isRunning(const Descriptor& program) const {
    Descriptor now = openProgram();
    struct stat before, after;
    return now.isOpen() && fstat(program.get(), &before) == 0 && fstat(now.get(), &after) == 0 &&
           before.st_dev == after.st_dev && before.st_ino == after.st_ino;
}

} // namespace mac
