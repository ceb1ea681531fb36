#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <unordered_set>

namespace norvale {

/// The files with several names that a walk has met. Any thread.
class HardLinkSet {
public:
    /// Whether this is the first of the file's names.
    bool insert(std::uint32_t device, std::uint64_t fileID) {
        std::lock_guard lock(mutex_);
        return seen_.insert({device, fileID}).second;
    }

private:
    struct File {
        std::uint32_t device;
        std::uint64_t fileID;
        bool operator==(const File&) const = default;
    };
    struct Hash {
        std::size_t operator()(const File& file) const { return std::hash<std::uint64_t>()(file.fileID ^ file.device); }
    };

    std::mutex mutex_;
    std::unordered_set<File, Hash> seen_;
};

} // namespace norvale
