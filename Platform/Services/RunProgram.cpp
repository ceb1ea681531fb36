/*
 * Starts a program with a pipe for each of its two outputs and collects both until they are
 * closed, then waits for the program itself. Both pipes are read in one loop, because a program
 * blocks when a pipe that nobody empties is full. One time limit, counted from the start, spans
 * the reading and the wait for the end.
 */
#include "Process.h"

#include "Spawn.h"

#include <Files/Descriptor.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>

#include <array>
#include <csignal>
#include <fcntl.h>
#include <poll.h>
#include <span>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

namespace mac {

namespace {

using Clock = std::chrono::steady_clock;

struct Pipe {
    Descriptor readEnd, writeEnd;

    bool open() {
        int ends[2];
        if (pipe2(ends, O_CLOEXEC) != 0) return false;
        readEnd = Descriptor(ends[0]);
        writeEnd = Descriptor(ends[1]);
        return true;
    }

    /// Closes the end at which nothing more will come.
    void readInto(std::string& text) {
        std::array<char, 65536> buffer;
        auto count = read(readEnd.get(), buffer.data(), buffer.size());
        // An interrupted read leaves the pipe open for the next round. Other errors close it just
        // as the end of the data does, so that the loop in runProgram comes to an end.
        if (count > 0)
            text.append(buffer.data(), static_cast<std::size_t>(count));
        else if (count == 0 || errno != EINTR)
            readEnd = Descriptor();
    }
};

/// Waits until one of the descriptors has something to say. False when the time is up.
bool waitFor(std::span<pollfd> descriptors, std::optional<Clock::time_point> end) {
    for (;;) {
        int wait = -1;
        if (end) {
            // Rounded up, so that 0.4 ms left means waiting 1 ms and doesn't count as time up.
            // Longer waits are cut into pieces of 1,000,000 ms, which fit poll's int; after each
            // piece or interruption the rest is worked out anew.
            auto left = std::chrono::ceil<std::chrono::milliseconds>(*end - Clock::now()).count();
            if (left <= 0) return false;
            wait = static_cast<int>(std::min<long long>(left, 1'000'000));
        }
        if (poll(descriptors.data(), descriptors.size(), wait) > 0) return true;
    }
}

} // namespace

std::expected<ProgramResult, std::string> runProgram(const std::string& path, const std::vector<std::string>& arguments,
                                                     const ProgramOptions& options) {
    auto cannotStart = [&](int machineErrno) {
        if (machineErrno == ENOENT) return std::unexpected("The file “" + lastComponent(path) + "” doesn’t exist.");
        return std::unexpected("“" + lastComponent(path) + "” can’t be started: " + errorText(errorCode(machineErrno)));
    };

    Pipe output, error;
    if (!output.open() || !error.open()) return cannotStart(errno);
    pid_t pid = 0;
    int errorEnd = (options.joinsErrorToOutput ? output : error).writeEnd.get();
    if (int failure = spawn(pid, path, arguments, {.output = output.writeEnd.get(), .error = errorEnd}))
        return cannotStart(failure);
    // As long as this process held the writing ends too, reading would never reach an end. When
    // the outputs are joined, nobody else writes to the error pipe, and it ends at once.
    output.writeEnd = Descriptor();
    error.writeEnd = Descriptor();

    std::optional<Clock::time_point> end;
    if (options.timeLimit) end = Clock::now() + *options.timeLimit;
    ProgramResult result;
    while (!result.ranOutOfTime && (output.readEnd.isOpen() || error.readEnd.isOpen())) {
        std::array ends{pollfd{output.readEnd.get(), POLLIN, 0}, pollfd{error.readEnd.get(), POLLIN, 0}};
        result.ranOutOfTime = !waitFor(ends, end);
        if (ends[0].revents) output.readInto(result.output);
        if (ends[1].revents) error.readInto(result.error);
    }
    // A program can close its outputs and run on. The descriptor of a process becomes readable
    // when it ends, so the rest of the time limit applies here as well.
    if (end && !result.ranOutOfTime) {
        Descriptor process(static_cast<int>(syscall(SYS_pidfd_open, pid, 0)));
        std::array ended{pollfd{process.get(), POLLIN, 0}};
        result.ranOutOfTime = !waitFor(ended, end);
    }
    // Must come before waitpid: until then the number stays with this child, even if it has ended.
    if (result.ranOutOfTime) kill(pid, SIGKILL);

    int status = 0;
    while (waitpid(pid, &status, 0) < 0 && errno == EINTR) {
    }
    // A program that exits with 3 gives 3; one killed for running too long gives 9, the number of
    // SIGKILL.
    result.status = WIFSIGNALED(status) ? WTERMSIG(status) : WEXITSTATUS(status);
    return result;
}

} // namespace mac
