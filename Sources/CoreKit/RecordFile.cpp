/*
 * Reads and writes a JSON file and holds changes that can't be saved yet. waiting() maps a path to
 * its unsaved changes; read() applies them to what the file holds, so callers see them before they
 * are on disk. write() drops the entry after a successful save, and saveWaiting() tries again
 * every few seconds while entries are left. One mutex guards the map: whenSaved() and
 * saveWaiting() take it themselves, but read(), write() and changeLater() don't, so their caller
 * must hold lock().
 */
#include "RecordFile.h"

#include <Data/Json.h>
#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <Tasks/MainQueue.h>
#include <Tasks/Workers.h>

#include <cerrno>
#include <chrono>
#include <filesystem>
#include <fmt/format.h>
#include <optional>
#include <thread>
#include <tuple>
#include <unistd.h>
#include <vector>

namespace norvale {

namespace {

/// What it means that the file can't be read. Most errors may pass: too many open files, a disk that doesn't answer, a
/// folder that is closed.
RecordFile::State stateAfter(int error) {
    using enum RecordFile::State;
    if (error == mac::ErrorCode::noSuchFile || error == mac::ErrorCode::notDirectory) return missing;
    // Trying again won't help with a folder in the file's place or a file that is too large, so
    // these don't count as errors that may pass.
    bool isNoList = error == mac::ErrorCode::isDirectory || error == mac::ErrorCode::invalidArgument ||
                    error == mac::errorCode(EFBIG);
    return isNoList ? damaged : unreadable;
}

/// Another one after each change of the file.
using FileState = std::tuple<std::uint64_t, std::int64_t, mac::Date>;

std::optional<FileState> stateOf(const std::string& path) {
    const auto status = mac::fileStatus(path);
    if (!status) return std::nullopt;
    return FileState(status->fileID, status->size, status->modified);
}

// Gives the file a second name without moving it. link() refuses a name that exists, so the link
// is made under a side name and then renamed over an older copy.
std::expected<void, int> link(const std::string& file, const std::string& copy) {
    auto fresh = copy + ".new";
    std::error_code error;
    std::filesystem::remove(fresh, error);
    if (::link(file.c_str(), fresh.c_str()) != 0 || ::rename(fresh.c_str(), copy.c_str()) != 0)
        return std::unexpected(mac::errorCode());
    std::filesystem::remove(fresh, error); // it is still there when both names were the same file already
    return {};
}

void tryAgainLater() {
    // The main queue only keeps the time; the file work runs on a worker.
    mac::MainQueue::postAfter(std::chrono::seconds(5), [] { mac::runOnWorker(&RecordFile::saveWaiting); });
}

} // namespace

struct RecordFile::Waiting {
    RecordFile file;
    std::vector<std::function<void(Content&)>> changes = {};
    std::vector<std::function<void()>> whenSaved = {};
    /// What the first `madeCount` changes made of the file: a long list takes a while. It holds as long as the file is
    /// the same.
    Content content = {};
    std::size_t madeCount = 0;
    std::optional<FileState> madeOf = {};

    // Runs with the mutex held, so an action must not call whenSaved() or anything else that takes
    // the lock.
    void tellSaved() const {
        for (const auto& action : whenSaved)
            action();
    }
};

std::map<std::string, RecordFile::Waiting>& RecordFile::waiting() {
    static std::map<std::string, Waiting> byPath; // guarded by lock()
    return byPath;
}

std::unique_lock<std::mutex> RecordFile::lock() {
    static std::mutex mutex; // one for all files: they are short and seldom changed
    return std::unique_lock(mutex);
}

RecordFile::Content RecordFile::read() const {
    const auto found = waiting().find(path_);
    if (found == waiting().end()) return readFile();
    Waiting& unsaved = found->second;
    // Taken before the file is read: if the file changes in between, the next call sees a
    // different state and reads again.
    const auto state = stateOf(path_);
    if (!state || state != unsaved.madeOf || unsaved.content.state == State::unreadable) {
        unsaved.content = readFile();
        unsaved.madeCount = 0;
        unsaved.madeOf = state;
    }
    // Applies only the changes not made yet, in order: with three made out of five, the fourth and
    // fifth.
    while (unsaved.madeCount < unsaved.changes.size())
        unsaved.changes[unsaved.madeCount++](unsaved.content);
    return unsaved.content;
}

RecordFile::Content RecordFile::readFile() const {
    auto bytes = mac::readFile(path_, mac::largestOwnFile);
    // Only errors that may pass get a second try; a missing or damaged file is answered at once.
    if (!bytes && stateAfter(bytes.error()) == State::unreadable) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50)); // mostly, it was but a moment
        bytes = mac::readFile(path_, mac::largestOwnFile);
    }
    if (!bytes) return {.state = stateAfter(bytes.error()), .error = bytes.error()};
    auto json = mac::decode(*bytes);
    if (json) return {State::sound, std::move(*json)};
    logDamage(json.error());
    return {State::damaged};
}

void RecordFile::logDamage(const std::string& fault) const {
    // With changes waiting the file may be read again and again, so the line is left out then.
    if (!waiting().contains(path_)) log_.error(fmt::format("{} could not be read ({}): {}", label_, path_, fault));
}

// The content must come from read(), with the waiting changes in it: once it is saved, the entry
// is dropped together with those changes.
std::expected<void, int> RecordFile::write(const Content& content) const {
    auto saved = replace(content);
    if (!saved)
        log_.error(fmt::format("{} could not be saved: {}", label_, mac::errorText(saved.error())));
    else if (auto unsaved = waiting().extract(path_))
        unsaved.mapped().tellSaved();
    return saved;
}

void RecordFile::changeLater(std::function<void(Content&)> change) const {
    // Only the first entry starts the timer; saveWaiting() keeps it going from there.
    if (waiting().empty()) tryAgainLater();
    waiting().try_emplace(path_, *this).first->second.changes.push_back(std::move(change));
}

bool RecordFile::whenSaved(std::function<void()> action) const {
    auto held = lock();
    auto unsaved = waiting().find(path_);
    const bool isSaved = unsaved == waiting().end();
    isSaved ? action() : unsaved->second.whenSaved.push_back(std::move(action));
    return isSaved;
}

void RecordFile::saveWaiting() {
    auto held = lock();
    std::erase_if(waiting(), [](const auto& entry) {
        const Waiting& unsaved = entry.second;
        // An entry that fails stays with its changes for the next round.
        if (!unsaved.file.replace(unsaved.file.read())) return false;
        unsaved.tellSaved();
        unsaved.file.log_.info(unsaved.file.label_ + " is saved now");
        return true;
    });
    if (!waiting().empty()) tryAgainLater();
}

std::expected<void, int> RecordFile::replace(const Content& content) const {
    // The file may hold a good list that just can't be read now, so nothing is written over it and
    // the caller gets the read error.
    if (content.state == State::unreadable) return std::unexpected(content.error);
    std::error_code error;
    std::filesystem::create_directories(mac::parent(path_), error);
    if (error) return std::unexpected(mac::errorCode(error.value()));
    mac::removeUnfinishedFiles(mac::parent(path_));
    const auto bytes = mac::encodePretty(content.json);
    if (content.state != State::damaged) return mac::replaceFile(path_, bytes);

    // The order keeps a file at path_ throughout: the new bytes go to a side name, the damaged
    // file gets its second name, and only then does the rename put the new one in place. If
    // keeping the old one fails, it stays where it was and the new file is removed.
    auto fresh = path_ + ".new";
    auto kept = path_ + ".damaged";
    if (auto saved = mac::replaceFile(fresh, bytes); !saved) return saved;
    auto result = link(path_, kept);
    if (result) {
        log_.error(fmt::format("{}: the damaged file is kept as {}", label_, kept));
        result = mac::systemResult(::rename(fresh.c_str(), path_.c_str()));
    }
    if (!result) std::filesystem::remove(fresh, error);
    return result;
}

} // namespace norvale
