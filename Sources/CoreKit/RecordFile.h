#pragma once

#include "Log.h"

#include <Data/Json.h>

#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <utility>

namespace norvale {

/// The file behind a RecordStore. What can't be saved, for want of room above all, isn't lost: reads answer it as if it
/// were in the file, and it is saved as soon as that works.
class RecordFile {
public:
    RecordFile(std::string path, LogChannel log, std::string label) :
        path_(std::move(path)), log_(log), label_(std::move(label)) {}

    const std::string& path() const { return path_; }

    /// Held while a list is read, changed and written, so that no change is lost.
    static std::unique_lock<std::mutex> lock();

    enum class State { missing, damaged, sound };
    struct Content {
        State state = State::missing;
        mac::Json json = mac::Json::array();
    };
    Content read() const;
    void logDamage(const std::string& fault) const;

    /// A damaged file is kept beside the new one.
    void write(const mac::Json& json, bool isDamaged) const;

    /// Runs the action as soon as all that was written is in the file: mostly at once, which it answers. The action
    /// must be short, and leave all lists alone.
    bool whenSaved(std::function<void()> action) const;

    /// Tries again to save what couldn't be. Happens by itself every few seconds; call it before the program ends.
    static void saveWaiting();

private:
    struct Waiting;
    static std::map<std::string, Waiting>& waiting();
    /// Answers what went wrong, empty when nothing did.
    std::string replace(const std::string& bytes, bool isDamaged) const;

    std::string path_;
    LogChannel log_;
    std::string label_;
};

} // namespace norvale
