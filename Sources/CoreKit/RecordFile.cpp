#include "RecordFile.h"

#include <Data/Json.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <Tasks/MainQueue.h>
#include <Tasks/Workers.h>

#include <chrono>
#include <filesystem>
#include <fmt/format.h>
#include <unistd.h>

namespace norvale {

namespace {

/// Answers what went wrong, empty when nothing did.
std::string link(const std::string& file, const std::string& copy) {
    auto fresh = copy + ".new";
    std::error_code error;
    std::filesystem::remove(fresh, error);
    if (::link(file.c_str(), fresh.c_str()) != 0 || ::rename(fresh.c_str(), copy.c_str()) != 0)
        return mac::errorText(mac::errorCode());
    std::filesystem::remove(fresh, error); // it is still there when both names were the same file already
    return {};
}

void tryAgainLater() {
    mac::MainQueue::postAfter(std::chrono::seconds(5), [] { mac::runOnWorker(&RecordFile::saveWaiting); });
}

} // namespace

struct RecordFile::Waiting {
    RecordFile file;
    bool isDamaged;
    mac::Json json = {};
    std::vector<std::function<void()>> whenSaved = {};

    /// Answers what went wrong, empty when nothing did.
    std::string save() const {
        auto fault = file.replace(mac::encodePretty(json), isDamaged);
        if (fault.empty())
            for (const auto& action : whenSaved)
                action();
        return fault;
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
    if (auto unsaved = waiting().find(path_); unsaved != waiting().end()) return {State::sound, unsaved->second.json};
    auto bytes = mac::readFile(path_, mac::largestOwnFile);
    if (!bytes) return {bytes.error() == mac::ErrorCode::noSuchFile ? State::missing : State::damaged, {}};
    auto json = mac::decode(*bytes);
    if (json) return {State::sound, std::move(*json)};
    logDamage(json.error());
    return {State::damaged, {}};
}

void RecordFile::logDamage(const std::string& fault) const {
    log_.error(fmt::format("{} could not be read ({}): {}", label_, path_, fault));
}

void RecordFile::write(const mac::Json& json, bool isDamaged) const {
    const bool isFirst = waiting().empty();
    auto& unsaved = waiting().try_emplace(path_, *this, isDamaged).first->second;
    unsaved.json = json;
    const auto fault = unsaved.save();
    if (fault.empty()) {
        waiting().erase(path_);
        return;
    }
    log_.error(fmt::format("{} could not be saved: {}", label_, fault));
    if (isFirst) tryAgainLater();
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
        if (!unsaved.save().empty()) return false;
        unsaved.file.log_.info(unsaved.file.label_ + " is saved now");
        return true;
    });
    if (!waiting().empty()) tryAgainLater();
}

std::string RecordFile::replace(const std::string& bytes, bool isDamaged) const {
    std::error_code error;
    std::filesystem::create_directories(mac::parent(path_), error);
    if (error) return mac::errorText(mac::errorCode(error.value()));
    mac::removeUnfinishedFiles(mac::parent(path_));
    const bool isThere = std::filesystem::exists(std::filesystem::symlink_status(path_, error));
    if (!isDamaged || !isThere) {
        auto saved = mac::replaceFile(path_, bytes);
        return saved ? "" : mac::errorText(saved.error());
    }

    auto fresh = path_ + ".new";
    auto kept = path_ + ".damaged";
    if (auto saved = mac::replaceFile(fresh, bytes); !saved) return mac::errorText(saved.error());
    auto fault = link(path_, kept);
    if (fault.empty()) {
        log_.error(fmt::format("{}: the damaged file is kept as {}", label_, kept));
        if (::rename(fresh.c_str(), path_.c_str()) == 0) return {};
        fault = mac::errorText(mac::errorCode());
    }
    std::filesystem::remove(fresh, error);
    return fault;
}

} // namespace norvale
