#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace norvale {

/// A file that a person might have.
struct InventedFile {
    std::string path;
    std::int64_t bytes;
    /// Seconds since 1970.
    std::int64_t modified;
};

/// The same ones each time, in no order.
std::vector<InventedFile> inventedFiles(std::size_t count);

} // namespace norvale
