#pragma once

#include <chrono>
#include <expected>
#include <optional>
#include <string>
#include <sys/types.h>
#include <vector>

namespace mac {

/// What a program left behind when it ended.
struct ProgramResult {
    /// The exit status; of a program that a signal ended, the signal's number.
    int status = 0;
    std::string output;
    std::string error;
    bool ranOutOfTime = false;
};

struct ProgramOptions {
    /// A program that runs longer is killed.
    std::optional<std::chrono::milliseconds> timeLimit;
    /// Puts what goes to standard error into `output` too, in the order in which it came.
    bool joinsErrorToOutput = false;
};

/// Runs a program and waits for its end. The path is used as it is, there is no shell, and the program inherits the
/// environment, the working folder and standard input. The error is a sentence: why the program could not be started.
std::expected<ProgramResult, std::string> runProgram(const std::string& path, const std::vector<std::string>& arguments,
                                                     const ProgramOptions& options = {});

/// The running processes. The answers are missing for a process that has gone or that may not be asked about.
namespace ProcessList {

/// None in a sandbox, which hides other programs.
std::vector<pid_t> allPIDs();
/// Also those that a sandbox hides. Only for Platform/.
std::vector<pid_t> uncoveredPIDs();
std::optional<std::string> executablePath(pid_t pid);
/// The same for showing: where the path of another user's program is hidden, the file that its command line names. Any
/// program can fake that, so nothing may be allowed or ended because of it.
std::optional<std::string> shownExecutablePath(pid_t pid);
/// Whether the process runs the very file that lies at the path now.
bool isRunning(pid_t pid, const std::string& program);
std::optional<uid_t> userID(pid_t pid);
std::optional<pid_t> parentPID(pid_t pid);
/// When the process was started, counted from the machine's start. With it a process is known for good: its number can
/// be another's later.
std::optional<std::chrono::milliseconds> startTime(pid_t pid);

} // namespace ProcessList

} // namespace mac
