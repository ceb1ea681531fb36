#pragma once

#include "LogLevel.h"

#include <Files/Descriptor.h>
#include <Tasks/Workers.h>

#include <string>
#include <string_view>

namespace norvale {

/// A log file. Lines are written in order, away from the caller's thread; a line that can't be written is lost. Further
/// lines of one message are indented.
class FileLogSink {
public:
    /// The program's own file: "app.log", which the app writes only when it runs from its bundle, or "helper.log" of
    /// the helper, which runs as root.
    static FileLogSink& shared();

    /// An existing file that has grown too large becomes the old generation: "app.1.log".
    FileLogSink(const std::string& folder, std::string_view fileName, bool isOn);
    ~FileLogSink();
    FileLogSink(const FileLogSink&) = delete;
    FileLogSink& operator=(const FileLogSink&) = delete;

    /// Where the file lies, or would lie while the sink is off.
    const std::string& fileURL() const { return fileURL_; }

    void write(LogLevel level, std::string_view category, std::string_view message);
    /// Returns when all lines are on the disk.
    void flush();

    static std::string userLogDirectory();
    static std::string systemLogDirectory();

private:
    std::string fileURL_;
    mac::Descriptor file_;
    mac::SerialQueue queue_;
};

} // namespace norvale
