// Also part of the sample apps, which are small: no other file of this module is used here.

#include "PowerAssertions.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace mac {
namespace {

namespace fs = std::filesystem;

/// A file for each, with its type and its name on two lines. Its holder keeps it locked: the system knows who that is,
/// and forgets it when the program ends.
constexpr const char* folder = "/private/var/run/power-assertions";

std::string startOfOwnNames() { return std::to_string(::getpid()) + "-"; }

pid_t holder(const fs::path& path) {
    const int file = ::open(path.c_str(), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
    if (file < 0) return 0;
    struct flock lock{.l_type = F_WRLCK, .l_whence = SEEK_SET, .l_start = 0, .l_len = 0, .l_pid = 0};
    const bool isHeld = ::fcntl(file, F_GETLK, &lock) == 0 && lock.l_type != F_UNLCK;
    ::close(file);
    return isHeld ? lock.l_pid : 0;
}

} // namespace

std::optional<std::vector<PowerAssertion>> powerAssertions() {
    std::error_code error;
    std::vector<PowerAssertion> held;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        // Closing a file of its own would let go of the program's lock.
        if (entry->path().filename().native().starts_with(startOfOwnNames())) continue;
        PowerAssertion assertion{.pid = holder(entry->path())};
        if (assertion.pid <= 0) continue;
        std::ifstream text(entry->path());
        std::getline(text, assertion.type);
        std::getline(text, assertion.name);
        held.push_back(std::move(assertion));
    }
    if (error) return {};
    std::ranges::stable_sort(held, {}, &PowerAssertion::pid);
    return held;
}

HeldPowerAssertion::HeldPowerAssertion(const std::string& type, const std::string& name) :
    path_(std::string(folder) + "/" + startOfOwnNames() + "XXXXXX") {
    file_ = ::mkostemp(path_.data(), O_CLOEXEC);
    if (file_ < 0) return;
    const std::string text = type + "\n" + name + "\n";
    struct flock lock{.l_type = F_WRLCK, .l_whence = SEEK_SET, .l_start = 0, .l_len = 0, .l_pid = 0};
    const bool isWritten =
        ::fchmod(file_, 0644) == 0 && ::write(file_, text.data(), text.size()) == ssize_t(text.size());
    if (isWritten && ::fcntl(file_, F_SETLK, &lock) == 0) return;
    ::close(file_);
    ::unlink(path_.c_str());
    file_ = -1;
}

HeldPowerAssertion::~HeldPowerAssertion() {
    if (!isHeld()) return;
    ::close(file_);
    ::unlink(path_.c_str());
}

} // namespace mac
