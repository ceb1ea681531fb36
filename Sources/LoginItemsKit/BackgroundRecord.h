#pragma once

#include <cstdint>
#include <expected>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// What macOS notes about an app, an agent, a daemon or a helper that may work in the background.
struct BackgroundRecord {
    // Bits of `kind`. An app has exactly the kind `app`.
    static constexpr std::int64_t app = 2, loginItem = 0x4, agent = 0x8, daemon = 0x10;
    static constexpr std::int64_t jobFile = 0x10000; ///< it lies in one of launchd's folders, not in an app
    // Bits of `disposition`.
    static constexpr std::int64_t enabled = 1, allowed = 2;

    std::string identifier;
    std::optional<std::string> name, developer;
    std::int64_t kind = 0, disposition = 0;
    std::optional<std::string> url;       ///< the item's file; within the app of a helper also "Contents/…"
    std::optional<std::string> container; ///< the identifier of the record that this one belongs to

    bool isApp() const { return kind == app; }
    bool isJobFile() const { return kind & jobFile; }
    bool isEmbedded() const { return kind & (loginItem | agent | daemon) && !isJobFile(); }
    bool isEnabled() const { return disposition & enabled; }
    bool isAllowed() const { return disposition & allowed; }

    /// "16.com.example.agent": "com.example.agent"
    std::string jobLabel() const;

    bool operator==(const BackgroundRecord&) const = default;
};

/// The system's database of them: a folder with a file for each user.
struct BackgroundRecordStore {
    std::string directory = "/private/var/db/com.apple.backgroundtaskmanagement";

    /// Those of all these users, or why they can't be read. Users are known by their identifiers.
    std::expected<std::vector<BackgroundRecord>, std::string> records(const std::vector<std::string>& users) const;

    /// The newest file of a user among these names: "BackgroundItems-v13-<user>.btm".
    static std::optional<std::string> databaseFile(const std::string& user, const std::vector<std::string>& names);
};

} // namespace norvale
