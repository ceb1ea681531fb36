#pragma once

#include "LaunchdControlling.h"

#include <Data/JsonForward.h>

#include <expected>
#include <optional>
#include <string>
#include <utility>

namespace norvale {

/// Who must own a loaded job, so that nobody else's job of the same name is stopped.
struct LaunchdOwnership {
    enum class Kind {
        /// It was loaded from exactly this property list.
        plistFile,
        /// It was registered by the app with this bundle identifier.
        parentBundle,
    };

    Kind kind = Kind::plistFile;
    std::string value;

    static LaunchdOwnership plistFile(std::string path) { return {Kind::plistFile, std::move(path)}; }
    static LaunchdOwnership parentBundle(std::string identifier) { return {Kind::parentBundle, std::move(identifier)}; }

    /// Who owns the job instead; nothing when it belongs to this owner.
    std::optional<std::string> mismatch(const LaunchdJobStatus& status) const;

    bool operator==(const LaunchdOwnership&) const = default;

    mac::Json toJson() const;
    static std::expected<LaunchdOwnership, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
