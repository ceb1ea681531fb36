#pragma once

#include <expected>
#include <optional>
#include <string>

namespace norvale {

struct UpdateItem {
    /// What people read: "1.2".
    std::string displayVersion;
    /// What is compared: "118".
    std::string version;
    bool operator==(const UpdateItem&) const = default;
};

struct UpdateError {
    std::string domain;
    int code;
    std::string description;
};

/// The newest version that the feed names, if it is newer than `version`. The feed is a local file:
///
///     {"displayVersion": "1.2", "version": "118"}
std::expected<std::optional<UpdateItem>, UpdateError> findUpdate(const std::string& feedURL,
                                                                 const std::string& version);

} // namespace norvale
