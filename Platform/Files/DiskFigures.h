#pragma once

#include "Descriptor.h"

#include <cstdint>
#include <expected>
#include <optional>
#include <string>

/// On this system, the Mac's disks are folders on a much larger one. How large they would be themselves, and how much
/// of that is in use, stands in a file for each that all programs share. Removing a file takes its size off, so that
/// nobody has to add up a disk to know.
namespace mac::DiskFigures {

struct Space {
    std::int64_t total = 0, available = 0;
};

/// Nothing for a volume that has no such file: the real figures hold.
std::optional<Space> read(const std::string& volumePath);

/// What the local snapshots on the startup disk take. The system removes them when it needs room.
std::int64_t snapshotBytes();

/// Adds up a volume and writes its file: its size in all, and what the system takes of it beyond the files that are
/// there. Errors are macOS's numbers.
std::expected<void, int> measure(const std::string& volumePath, std::int64_t total, std::int64_t system);
/// The same again with the sizes given then; nothing happens to a volume without a file.
std::expected<void, int> measureAgain(const std::string& volumePath);

/// What removing an entry of a folder frees, found out before it is gone.
class Removal {
public:
    Removal(const Descriptor& folder, const std::string& name);
    /// To be called once the entry is removed.
    void takeOff() const;

private:
    std::int64_t* used_ = nullptr;
    std::int64_t bytes_ = 0;
};

} // namespace mac::DiskFigures
