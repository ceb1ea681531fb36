#pragma once

#include "Log.h"

#include <Data/Json.h>

#include <mutex>
#include <string>
#include <utility>

namespace norvale {

/// The file behind a RecordStore.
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

private:
    /// Answers what went wrong, empty when nothing did.
    std::string replace(const std::string& bytes, bool isDamaged) const;

    std::string path_;
    LogChannel log_;
    std::string label_;
};

} // namespace norvale
