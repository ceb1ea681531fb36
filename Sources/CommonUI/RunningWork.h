#pragma once

namespace norvale {

/// What the application asks of each section before it quits, so that no removal is cut in half. A section whose work
/// may be cut off at any time, such as a scan, needn't speak of it.
class RunningWork {
public:
    virtual ~RunningWork() = default;

    /// Whether something runs whose end must be waited for: a removal, a put back. Kept in observed values, so whoever
    /// waits learns of the end (see Observation). By then all records are written.
    virtual bool mustFinish() const = 0;

    /// Stops the work as its own Stop button would. What can't be stopped goes on to its end.
    virtual void stopEarly() = 0;
};

} // namespace norvale
