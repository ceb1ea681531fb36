#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace norvale {

struct MeasuredSize {
    std::int64_t bytes = 0; ///< allocated on the disk
    bool isComplete = false;

    bool operator==(const MeasuredSize&) const = default;
};

/// Sizes of files, and of folders with all that lies in them. For workers.
namespace DiskSize {

MeasuredSize measure(const std::string& path);

/// Many at once, which takes far less time than one after the other. `progress` is told how many are done, on any
/// thread. Once the current task is cancelled, the rest count as incomplete.
std::vector<MeasuredSize> measure(const std::vector<std::string>& paths,
                                  const std::function<void(std::size_t done)>& progress = {});

} // namespace DiskSize

} // namespace norvale
