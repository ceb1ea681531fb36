/*
 * Answers questions about processes by reading the folder that the system keeps for each one in
 * /proc. The numbers come from its "stat" and "status" files, the program's path from the link
 * "exe", the user from the folder's owner. Nothing is kept between calls, so a process can end
 * between two of them, and a failed read becomes an empty answer.
 */
#include "Process.h"
#include "ProcessFigures.h"
#include "Users.h"

#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>

#include <charconv>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

namespace mac::ProcessList {

namespace {

std::string folderOf(pid_t pid) { return "/proc/" + std::to_string(pid); }

constexpr std::chrono::milliseconds fromTicks(std::int64_t ticks, std::int64_t perSecond) {
    // Multiplied first to keep the fractions of a second: 250 ticks at 100 per second are 2500 ms,
    // where dividing first would give 2000.
    return std::chrono::milliseconds(ticks * 1000 / perSecond);
}

/// A number of the line "12 (name) S 1 …", where the process number is the first. The name may hold anything.
std::optional<std::int64_t> statistic(pid_t pid, int position) {
    auto line = readFile(folderOf(pid) + "/stat");
    if (!line) return {};
    // Counting starts after the last parenthesis, since the name may hold spaces and parentheses
    // itself. For position 4 in "12 (name) S 1", the first step stops at the space before "S", the
    // second at the one before "1", and 1 is read. A line that is too short gives nothing.
    auto at = line->rfind(')');
    for (int i = 2; i < position && at != std::string::npos; ++i)
        at = line->find(' ', at + 1);
    if (at == std::string::npos) return {};
    std::int64_t number = 0;
    auto [_, failure] = std::from_chars(line->data() + at + 1, line->data() + line->size(), number);
    return failure == std::errc() ? std::optional(number) : std::nullopt;
}

} // namespace

std::vector<pid_t> allPIDs() { return isSandboxed() ? std::vector<pid_t>() : uncoveredPIDs(); }

std::vector<pid_t> uncoveredPIDs() {
    std::vector<pid_t> pids;
    std::error_code error;
    // A range-based loop would throw where the folder can't be read to its end.
    for (std::filesystem::directory_iterator entry("/proc", error), none; !error && entry != none;
         entry.increment(error)) {
        auto name = entry->path().filename().native();
        pid_t pid = 0;
        auto [end, failure] = std::from_chars(name.data(), name.data() + name.size(), pid);
        // The whole name must be a number, which leaves out entries such as "self".
        if (failure == std::errc() && end == name.data() + name.size() && pid > 0) pids.push_back(pid);
    }
    return pids;
}

std::optional<std::string> executablePath(pid_t pid) {
    std::error_code error;
    auto path = std::filesystem::read_symlink(folderOf(pid) + "/exe", error).native();
    if (error || path.empty()) return {};
    constexpr std::string_view mark = " (deleted)"; // set by the system when the program's file is gone
    // "/usr/bin/tool (deleted)" becomes "/usr/bin/tool", unless a file with the long name really
    // exists.
    if (path.ends_with(mark) && !fileExists(path)) path.resize(path.size() - mark.size());
    return path;
}

std::optional<std::string> shownExecutablePath(pid_t pid) {
    if (auto path = executablePath(pid)) return path;
    auto words = readFile(folderOf(pid) + "/cmdline");
    if (!words) return {};
    // The words of a command line are separated by null characters. A bare "tool" or a relative
    // path is refused, as it doesn't tell which file was meant.
    const std::string first = words->substr(0, words->find('\0'));
    return first.starts_with('/') && fileExists(first) ? std::optional(first) : std::nullopt;
}

bool isRunning(pid_t pid, const std::string& program) {
    struct stat running{}, there{};
    // stat follows "exe" to the file that is running, even when that has lost its name. lstat
    // doesn't follow a link at the given path, so a link there never matches, nor does a new file
    // put in the old one's place.
    return stat((folderOf(pid) + "/exe").c_str(), &running) == 0 && lstat(program.c_str(), &there) == 0 &&
           running.st_dev == there.st_dev && running.st_ino == there.st_ino;
}

std::optional<uid_t> userID(pid_t pid) {
    struct stat status{};
    if (stat(folderOf(pid).c_str(), &status) != 0) return {};
    return status.st_uid;
}

std::optional<pid_t> parentPID(pid_t pid) {
    auto parent = statistic(pid, 4);
    return parent ? std::optional(static_cast<pid_t>(*parent)) : std::nullopt;
}

std::optional<std::chrono::milliseconds> startTime(pid_t pid) {
    auto ticks = statistic(pid, 22);
    if (!ticks) return {};
    return fromTicks(*ticks, ::sysconf(_SC_CLK_TCK));
}

std::optional<Usage> usage(pid_t pid) {
    if (isSandboxed() && pid != ::getpid()) return {};
    const auto text = readFile(folderOf(pid) + "/status");
    const auto user = statistic(pid, 14), system = statistic(pid, 15);
    const auto start = startTime(pid);
    if (!text || !user || !system || !start) return {};
    auto kilobytes = [&](std::string_view name) {
        std::int64_t number = 0;
        // The names are passed with the line break before them, so that they match only at the
        // start of a line. A missing line counts as 0.
        if (auto at = text->find(name); at != std::string::npos) {
            at = text->find_first_not_of(" \t", at + name.size());
            std::from_chars(text->data() + at, text->data() + text->size(), number);
        }
        return number;
    };
    return Usage{.memoryBytes = (kilobytes("\nRssAnon:") + kilobytes("\nVmSwap:")) * 1024,
                 .processorTime = fromTicks(*user + *system, ::sysconf(_SC_CLK_TCK)),
                 .startTime = *start};
}

} // namespace mac::ProcessList
