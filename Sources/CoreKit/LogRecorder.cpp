/*
 * Diverts log lines into a list in memory while a recorder lives. The constructor creates the
 * list, take() appends to it and the destructor drops it, under one mutex because lines come from
 * any thread.
 */
#include "LogRecorder.h"

#include <fmt/format.h>
#include <mutex>
#include <optional>

namespace norvale {

namespace {

std::mutex mutex;
std::optional<std::vector<std::string>> recorded;

} // namespace

LogRecorder::LogRecorder() {
    std::lock_guard lock(mutex);
    // A second recorder would empty the list of the first, and the end of either would stop both.
    recorded.emplace();
}

LogRecorder::~LogRecorder() {
    std::lock_guard lock(mutex);
    recorded.reset();
}

std::vector<std::string> LogRecorder::lines() const {
    std::lock_guard lock(mutex);
    // A copy made under the lock, so the caller can read it while others go on logging.
    return *recorded;
}

bool LogRecorder::take(LogLevel level, std::string_view category, std::string_view message) {
    std::lock_guard lock(mutex);
    if (recorded) recorded->push_back(fmt::format("[{}] [{}] {}", word(level), category, message));
    return recorded.has_value();
}

} // namespace norvale
