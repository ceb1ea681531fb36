/*
 * Passes each message of a channel either to a recorder or to both the system's log and the log
 * file.
 */
#include "Log.h"

#include "FileLogSink.h"
#include "LogRecorder.h"

#include <Services/Bundle.h>
#include <Services/UnifiedLog.h>

#include <string>

namespace norvale {

namespace {

const std::string& subsystem() {
    // Allocated once and never freed, so lines logged while the program exits still find the name.
    static const auto& name = *new std::string(mac::Bundle::main().identifier().value_or("Norvale"));
    return name;
}

constexpr mac::SystemLogType systemType(LogLevel level) {
    switch (level) {
    case LogLevel::debug: return mac::SystemLogType::debug;
    case LogLevel::info: return mac::SystemLogType::info;
    case LogLevel::error: return mac::SystemLogType::error;
    }
}

} // namespace

void LogChannel::log(LogLevel level, std::string_view message) const {
    // A recorder that takes the line keeps it out of both logs.
    if (LogRecorder::take(level, category, message)) return;
    mac::writeToSystemLog(subsystem(), category, systemType(level), message);
    FileLogSink::shared().write(level, category, message);
}

} // namespace norvale
