#pragma once

#include "OwnMounts.h"

#include <csignal>
#include <string>
#include <sys/prctl.h>
#include <sys/wait.h>

/// A disk that never answers, like one whose server is gone. Only a program without threads can have mounts of its own,
/// so a child has them, and everybody else sees the disk through it.
class SilentDisk {
public:
    explicit SilentDisk(const std::string& folder) {
        int answer[2];
        if (::pipe(answer) != 0) return;
        process_ = ::fork();
        if (process_ == 0) {
            ::prctl(PR_SET_PDEATHSIG, SIGKILL);
            const bool isMounted = enterOwnMounts() && mount(folder);
            if (::write(answer[1], &isMounted, 1) == 1 && isMounted) ::pause();
            ::_exit(0);
        }
        ::close(answer[1]);
        isThere_ = process_ > 0 && ::read(answer[0], &isThere_, 1) == 1 && isThere_;
        ::close(answer[0]);
        path_ = "/proc/" + std::to_string(process_) + "/root" + folder;
    }
    /// Whoever waits gets an error.
    ~SilentDisk() {
        if (process_ <= 0) return;
        ::kill(process_, SIGKILL);
        ::waitpid(process_, nullptr, 0);
    }
    SilentDisk(const SilentDisk&) = delete;

    bool isThere() const { return isThere_; }
    const std::string& path() const { return path_; }

private:
    static bool mount(const std::string& folder) {
        const int server = ::open("/dev/fuse", O_RDWR); // where nobody reads the questions
        const auto options = "fd=" + std::to_string(server) + ",rootmode=40000,user_id=" + std::to_string(::getuid()) +
                             ",group_id=" + std::to_string(::getgid());
        return server >= 0 && ::mount("server", folder.c_str(), "fuse", 0, options.c_str()) == 0;
    }

    pid_t process_ = -1;
    bool isThere_ = false;
    std::string path_;
};
