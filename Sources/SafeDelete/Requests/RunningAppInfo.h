#pragma once

#include <expected>
#include <optional>
#include <string>
#include <vector>

#include <Data/JsonForward.h>

namespace norvale {

/// An open app, as far as it takes to recognise what belongs to it.
struct RunningAppInfo {
    std::optional<std::string> bundleID;
    std::vector<std::string> names;

    bool operator==(const RunningAppInfo&) const = default;

    /// The first name, else the bundle identifier, else "An app".
    std::string displayName() const;

    mac::Json toJson() const;
    static std::expected<RunningAppInfo, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
