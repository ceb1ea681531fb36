#pragma once

#include <Data/JsonForward.h>

#include <expected>
#include <optional>
#include <string>

namespace norvale {

/// An app named in the history.
struct UninstalledApp {
    std::string name;
    std::string path; ///< empty for leftovers
    std::optional<std::string> bundleIdentifier;

    bool operator==(const UninstalledApp&) const = default;

    mac::Json toJson() const;
    static std::expected<UninstalledApp, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
