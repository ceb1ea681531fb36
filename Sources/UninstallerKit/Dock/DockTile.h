#pragma once

#include <Data/JsonForward.h>

#include <cstdint>
#include <expected>
#include <string>
#include <vector>

namespace norvale {

/// An app's place in the Dock.
struct DockTile {
    std::int64_t guid = 0; ///< the Dock's own number for it
    std::int64_t index = 0;
    std::string appPath;
    std::string label;

    bool operator==(const DockTile&) const = default;

    static std::vector<std::string> labels(const std::vector<DockTile>& tiles);

    mac::Json toJson() const;
    static std::expected<DockTile, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
