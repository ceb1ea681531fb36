#include "FileLogSink.h"

#include "AppEnvironment.h"
#include "LogFormat.h"

#include <Data/Utf8.h>
#include <Files/AtomicWrite.h>
#include <Files/Path.h>
#include <Services/Bundle.h>
#include <Services/Users.h>

#include <fcntl.h>
#include <filesystem>
#include <fmt/format.h>
#include <unistd.h>

namespace norvale {

namespace {

constexpr std::uintmax_t largestSize = 5 * 1024 * 1024;

void rotate(const std::string& file) {
    std::error_code error;
    auto size = std::filesystem::file_size(file, error);
    if (!error && size > largestSize) std::filesystem::rename(file, mac::withoutExtension(file) + ".1.log", error);
}

/// Names of files and answers of programs may hold line ends: what follows one must not pass for an entry of its own.
std::string withIndentedLines(std::string_view message) {
    std::string text;
    for (char byte : message) {
        text += byte;
        if (byte == '\n' || byte == '\r') text += '\t';
    }
    return text;
}

} // namespace

FileLogSink& FileLogSink::shared() {
    static FileLogSink& sink = []() -> FileLogSink& { // never destroyed: the last lines come late
        const auto& bundle = mac::Bundle::main();
        // Without an identifier it is none of our programs but a test, which leaves nothing in the system's folders.
        if (geteuid() == 0 && bundle.identifier()) return *new FileLogSink(systemLogDirectory(), "helper.log", true);
        bool runsFromBundle = mac::extension(bundle.path()) == "app";
        return *new FileLogSink(userLogDirectory(), "app.log", runsFromBundle);
    }();
    return sink;
}

FileLogSink::FileLogSink(const std::string& folder, std::string_view fileName, bool isOn) :
    fileURL_(mac::joined(folder, fileName)) {
    if (!isOn) return;
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    rotate(fileURL_);
    file_ = mac::Descriptor(open(fileURL_.c_str(), O_RDWR | O_CREAT | O_APPEND | O_CLOEXEC, 0644));
}

FileLogSink::~FileLogSink() { queue_.wait(); }

void FileLogSink::write(LogLevel level, std::string_view category, std::string_view message) {
    if (!file_.isOpen()) return;
    auto line = fmt::format("{} [{}] [{}] {}\n", LogTimestamp::string(mac::now()), word(level), category,
                            withIndentedLines(message));
    queue_.post([this, line = mac::repairText(line)] { mac::appendLine(file_, line); });
}

void FileLogSink::flush() {
    queue_.wait();
    if (file_.isOpen()) fsync(file_.get());
}

std::string FileLogSink::userLogDirectory() {
    return mac::libraryFolder() + "/Logs/" + AppEnvironment::appNameOf(mac::Bundle::main());
}

std::string FileLogSink::systemLogDirectory() {
    return "/Library/Logs/" + AppEnvironment::appNameOf(mac::Bundle::main());
}

} // namespace norvale
