#pragma once

#include <fcntl.h>
#include <sched.h>
#include <string>
#include <sys/mount.h>
#include <unistd.h>

/// From here on this process can mount volumes that no other one sees. Answers whether the system lets it.
inline bool enterOwnMounts() {
    auto write = [](const char* path, const std::string& text) {
        int file = ::open(path, O_WRONLY | O_CLOEXEC);
        bool isWritten = ::write(file, text.data(), text.size()) == ssize_t(text.size());
        ::close(file);
        return isWritten;
    };
    auto user = std::to_string(::getuid()), group = std::to_string(::getgid());
    return ::unshare(CLONE_NEWUSER | CLONE_NEWNS) == 0 && write("/proc/self/setgroups", "deny") &&
           write("/proc/self/uid_map", user + " " + user + " 1") &&
           write("/proc/self/gid_map", group + " " + group + " 1") &&
           ::mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0;
}
