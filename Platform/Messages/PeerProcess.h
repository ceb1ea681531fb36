#pragma once

#include "Channel.h"

namespace mac {

/// The process at the other end of a connection, held by the kernel's handle: as long as `isAlive` answers true, its
/// number belongs to no other process.
class PeerProcess {
public:
    explicit PeerProcess(pid_t process);

    bool isAlive() const;

    /// The very file that the process runs, also when another one has taken its place on the disk. Not open when this
    /// program may not ask or the process has gone.
    Descriptor openProgram() const;

    /// Whether it still runs this file.
    bool isRunning(const Descriptor& program) const;

private:
    pid_t process_;
    Descriptor handle_;
};

} // namespace mac
