#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <string_view>

namespace norvale {

/// Counts the helper's running jobs and their replies, and closes it for new ones. Any thread.
class HelperActivity {
public:
    /// What a job that comes too late is told.
    static constexpr std::string_view restartingText = "Norvale's helper is restarting; try again";

    /// False when no more jobs are taken.
    bool begin();
    void end();
    int runningCount() const;

    /// Takes no more jobs, provided that none runs.
    bool closeIfIdle();
    /// Takes no more jobs. Those that run go on.
    void close();

    /// Around the writing of a reply: it may go on after its job has ended.
    void beginReply();
    void endReply();

    /// Waits until no job runs and every reply is written. False when the time is up.
    bool waitUntilIdle(std::chrono::nanoseconds limit);

private:
    mutable std::mutex mutex_;
    std::condition_variable changed_;
    int running_ = 0;
    int replies_ = 0;
    bool isClosing_ = false;
};

} // namespace norvale
