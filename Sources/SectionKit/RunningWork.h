#pragma once

#include <span>

namespace norvale {

/// Work that the app waits for before it quits, so that no removal is cut in half. Whoever derives from this takes part
/// by itself, as long as it lives. A section that moves files through its TrashHistoryModel needs nothing else; work
/// that may be cut off at any time, such as a scan, needn't be spoken of. Main thread only.
class RunningWork {
public:
    RunningWork();
    virtual ~RunningWork();
    RunningWork(const RunningWork&) = delete;
    RunningWork& operator=(const RunningWork&) = delete;

    /// Whether something runs whose end must be waited for: a removal, a put back. Kept in observed values, so whoever
    /// waits learns of the end (see Observation). By then all records are written.
    virtual bool mustFinish() const = 0;

    /// Stops the work as its own Stop button would. What can't be stopped goes on to its end.
    virtual void stopEarly() = 0;

    /// Everything that takes part now.
    static std::span<RunningWork* const> all();
    /// Whether any of it must finish.
    static bool isUnderWay();
};

} // namespace norvale
