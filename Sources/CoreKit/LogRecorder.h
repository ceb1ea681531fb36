#pragma once

#include "LogLevel.h"

#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// Takes every line of the log for itself as long as it lives: for tests. One at a time.
class LogRecorder {
public:
    LogRecorder();
    ~LogRecorder();
    LogRecorder(const LogRecorder&) = delete;
    LogRecorder& operator=(const LogRecorder&) = delete;

    /// As in the file, without the time: "[INFO] [access] Home access granted: /Users/ann".
    std::vector<std::string> lines() const;

private:
    friend struct LogChannel;
    /// False when nobody records.
    static bool take(LogLevel level, std::string_view category, std::string_view message);
};

} // namespace norvale
