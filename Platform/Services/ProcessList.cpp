#include "Process.h"

#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>

#include <charconv>
#include <filesystem>
#include <sys/stat.h>

namespace mac::ProcessList {

namespace {

std::string folderOf(pid_t pid) { return "/proc/" + std::to_string(pid); }

} // namespace

std::vector<pid_t> allPIDs() {
    std::vector<pid_t> pids;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator("/proc", error)) {
        auto name = entry.path().filename().native();
        pid_t pid = 0;
        auto [end, failure] = std::from_chars(name.data(), name.data() + name.size(), pid);
        if (failure == std::errc() && end == name.data() + name.size() && pid > 0) pids.push_back(pid);
    }
    return pids;
}

std::optional<std::string> executablePath(pid_t pid) {
    std::error_code error;
    auto path = std::filesystem::read_symlink(folderOf(pid) + "/exe", error).native();
    if (error || path.empty()) return {};
    constexpr std::string_view mark = " (deleted)"; // set by the system when the program's file is gone
    if (path.ends_with(mark) && !fileExists(path)) path.resize(path.size() - mark.size());
    return path;
}

std::optional<uid_t> userID(pid_t pid) {
    struct stat status{};
    if (stat(folderOf(pid).c_str(), &status) != 0) return {};
    return status.st_uid;
}

std::optional<pid_t> parentPID(pid_t pid) {
    auto status = readFile(folderOf(pid) + "/stat"); // "12 (name) S 1 …": the name may hold anything
    if (!status) return {};
    auto afterName = status->rfind(") ");
    if (afterName == std::string::npos || afterName + 4 >= status->size()) return {};
    pid_t parent = 0;
    auto [_, failure] = std::from_chars(status->data() + afterName + 4, status->data() + status->size(), parent);
    if (failure != std::errc()) return {};
    return parent;
}

} // namespace mac::ProcessList
