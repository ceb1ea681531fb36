#pragma once

#include "Log.h"

#include <Data/Json.h>

#include <cstdint>
#include <expected>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <utility>

namespace norvale {

/// The file behind a RecordStore. A change isn't lost when there is no room for it, or when the file can't be read just
/// now: reads answer it as if it were made, and it is made as soon as that works, on what the file holds by then.
class RecordFile {
public:
    RecordFile(std::string path, LogChannel log, std::string label) :
        path_(std::move(path)), log_(log), label_(std::move(label)) {}

    const std::string& path() const { return path_; }

    /// Held while a list is read, changed and written, so that no change is lost.
    static std::unique_lock<std::mutex> lock();

    enum class State : std::uint8_t {
        missing,
        damaged, ///< it holds no list, and never will
        sound,
        unreadable, ///< just now
    };
    struct Content {
        State state = State::missing;
        mac::Json json = mac::Json::array();
        int error = 0; ///< why it is unreadable: see <Files/ErrorCodes.h>
    };
    /// With the changes that wait.
    Content read() const;
    /// For what isn't a list of records, either. Says nothing while a change waits: it was said before.
    void logDamage(const std::string& fault) const;

    /// Writes what was read and then changed. A damaged file is kept beside the new one. Answers an error, which is in
    /// the log, too.
    std::expected<void, int> write(const Content& content) const;

    /// Makes the change once that works; after a failed `write`.
    void changeLater(std::function<void(Content&)> change) const;

    /// Runs the action as soon as all changes so far are in the file: mostly at once, which it answers. The action must
    /// be short, and leave all lists alone.
    bool whenSaved(std::function<void()> action) const;

    /// Tries again to make the changes that wait. Happens by itself every few seconds; call it before the program ends.
    static void saveWaiting();

private:
    struct Waiting;
    static std::map<std::string, Waiting>& waiting();
    Content readFile() const;
    std::expected<void, int> replace(const Content& content) const;

    std::string path_;
    LogChannel log_;
    std::string label_;
};

} // namespace norvale
