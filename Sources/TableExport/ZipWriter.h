#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace norvale {

/// Builds a ZIP archive in memory whose entries are stored as they are.
class ZipWriter {
public:
    void add(std::string_view name, std::string_view data);

    /// The archive; nothing when it would not fit into the format: 4 GiB and 65,535 entries.
    std::optional<std::string> finish() const;

private:
    std::string local_;
    std::string central_;
    std::uint64_t count_ = 0;
    bool isTooLarge_ = false;
};

std::uint32_t crc32(std::string_view data);

} // namespace norvale
