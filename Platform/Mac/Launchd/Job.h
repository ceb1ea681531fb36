#pragma once

#include "Domain.h"

#include <chrono>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace mac::launchd {

using Clock = std::chrono::steady_clock;

/// What a job's property list asks for.
struct JobFile {
    enum class KeepAlive { no, always, afterFailure };

    std::string label;
    std::string program;
    std::vector<std::string> arguments; ///< with the program's name first
    std::vector<std::string> services;  ///< "MachServices": names whose first message starts the job
    std::map<std::string, std::string> environment;
    std::string workingFolder, output, error, userName;
    bool startsAtLoad = false;
    KeepAlive keepAlive = KeepAlive::no;
    std::chrono::seconds throttle{10}; ///< a job that failed is not started again sooner than this after its start
    std::chrono::seconds exitTime{20}; ///< how long it may take to end before it is killed

    /// Nothing when no job is described. A "BundleProgram" is looked up in the bundle.
    static std::optional<JobFile> read(const std::string& path, const std::string& bundle = {});
};

/// Where a job was loaded from: a file in one of launchd's folders, or an app that registered it.
struct JobOrigin {
    std::string file;
    std::string bundle;
    std::string bundleIdentifier;
    std::string signer; ///< when set, the program runs only if this key has signed it
};

/// A loaded job, running or not.
class Job {
public:
    struct Listener {
        std::string path;
        int descriptor = -1;
    };

    Job(JobFile jobFile, Domain jobDomain, JobOrigin jobOrigin);
    ~Job();
    Job(const Job&) = delete;

    const JobFile file;
    const Domain domain;
    const JobOrigin origin;
    std::vector<Listener> listeners;

    pid_t pid = 0;
    int runs = 0;
    std::optional<int> lastStatus;                ///< as waitpid tells it
    bool isWanted = false;                        ///< to be started as soon as `earliestStart` allows
    std::vector<std::function<void()>> whenEnded; ///< what waits for the end of the running process
    Clock::time_point earliestStart{}, killTime = Clock::time_point::max();

    bool isRunning() const { return pid > 0; }
    void start();
    void askToEnd();
    /// Notes how the process ended and whether it is wanted again.
    void ended(int status);

    /// The text of "launchctl print".
    std::string description() const;

private:
    [[noreturn]] void becomeProgram() const;
    Clock::time_point started{};
};

} // namespace mac::launchd
