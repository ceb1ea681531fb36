#pragma once

#include <expected>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// A volume whose files Spotlight finds.
struct SpotlightVolume {
    std::string path;

    bool operator==(const SpotlightVolume&) const = default;

    /// The startup disk and the visible volumes on this Mac. Runs the system's tool and blocks; the error says why it
    /// couldn't be started.
    static std::expected<std::vector<SpotlightVolume>, std::string> list();
    /// Reads the tool's output.
    static std::vector<SpotlightVolume> parse(std::string_view output);

    /// What has an index of its own on the volume.
    static std::vector<std::string> indexPaths(const std::string& volumePath);
    /// As the Finder calls it.
    static std::string displayName(const std::string& path);
};

} // namespace norvale
