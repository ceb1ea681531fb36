#pragma once

#include <string>

namespace mac {

/// The system's alert for something that went wrong. The windowed application puts the real one in place when it
/// starts; without one, nothing is shown.
class ErrorAlert {
public:
    static ErrorAlert& shared();
    /// Replaces the shared alert until the next call; null takes it away.
    static void setShared(ErrorAlert* alert);

    virtual ~ErrorAlert() = default;

    /// Returns after the user has read it. `advice` may be empty. Main thread only.
    virtual void show(const std::string& problem, const std::string& advice) = 0;
};

} // namespace mac
