#pragma once

#include <Tasks/Observed.h>

#include <cstdint>
#include <string>
#include <vector>

namespace norvale {

/// From which size on a section looks at files: one of a few sizes, kept in the settings. Main thread only.
class MinimumSize {
public:
    /// `usual` counts until the user has chosen.
    MinimumSize(std::string settingsKey, std::vector<std::int64_t> choices, std::int64_t usual);

    const std::vector<std::int64_t>& choices() const { return choices_; }
    std::int64_t bytes() const { return bytes_; }
    /// Answers whether it was another one before.
    bool choose(std::int64_t bytes);

private:
    const std::string settingsKey_;
    const std::vector<std::int64_t> choices_;
    mac::Observed<std::int64_t> bytes_;
};

} // namespace norvale
