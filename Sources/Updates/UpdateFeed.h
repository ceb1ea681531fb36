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
    /// Where the new app lies.
    std::string app;
    bool operator==(const UpdateItem&) const = default;
};

struct UpdateError {
    std::string domain;
    int code;
    std::string description;

    /// For one of macOS's error numbers.
    static UpdateError ofSystem(int code);
    bool isOfSystem() const { return domain == "POSIX"; }
};

/// The feed is the newest app itself, a local bundle. Answers it if it is newer than `version`, by what its resource
/// "updates.json" says:
///
///     {"displayVersion": "1.2", "version": "118"}
std::expected<std::optional<UpdateItem>, UpdateError> findUpdate(const std::string& feedURL,
                                                                 const std::string& version);

} // namespace norvale
