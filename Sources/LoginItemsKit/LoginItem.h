#pragma once

#include <Data/CaseNames.h>

#include <compare>
#include <cstdint>
#include <optional>
#include <set>
#include <string>

namespace norvale {

/// What kinds of things start by themselves. The names stand in ids, stored files and the log.
enum class LoginItemKind : std::uint8_t {
    openAtLogin,  ///< an app that opens when the user logs in
    userAgent,    ///< a job file in the user's own LaunchAgents folder
    systemAgent,  ///< a job file in the LaunchAgents folder of all users
    systemDaemon, ///< a job file in the LaunchDaemons folder
    embedded,     ///< a helper inside an app
};

enum class LoginItemState : std::uint8_t { on, off, unknown };

enum class LaunchTrigger : std::uint8_t { atLogin, schedule, fileChange, onDemand };

/// Where a row was found.
enum class LoginItemSource : std::uint8_t { openAtLogin, userAgent, systemAgent, systemDaemon, records };

/// Why an item can't be switched by the app.
enum class LoginItemLock : std::uint8_t {
    turnedOffInSettings,
    insideApp,
    systemDaemon,
    protectedLabel,
    missingApp,
    notAvailable,
};

/// The reason as the user reads it.
std::string explanation(LoginItemLock lock);

/// How an item can be switched.
struct LoginItemControl {
    enum class Kind : std::uint8_t {
        locked,
        openAtLogin, ///< taken off the list "Open at Login", and added again at its end
        removeOnly,  ///< taken off that list; only the user can add it again
        launchAgent, ///< through launchd
    };

    Kind kind = Kind::locked;
    LoginItemLock lock = LoginItemLock::notAvailable; ///< of a locked item

    static constexpr LoginItemControl locked(LoginItemLock why) { return {Kind::locked, why}; }
    static constexpr LoginItemControl of(Kind kind) { return {.kind = kind}; }

    /// Whether it is an entry of the list "Open at Login" that the app may take off.
    constexpr bool isListEntry() const { return kind == Kind::openAtLogin || kind == Kind::removeOnly; }

    bool operator==(const LoginItemControl&) const = default;
};

/// Something that starts by itself.
struct LoginItem {
    /// The same in every scan: "userAgent:/Users/ann/Library/LaunchAgents/x.plist". An app that is listed and also
    /// turned off in System Settings gives two items with one id.
    std::string id;
    LoginItemKind kind = LoginItemKind::openAtLogin;
    std::string name;
    std::optional<std::string> developer;
    std::optional<std::string> label;       ///< of a launchd job
    std::optional<std::string> url;         ///< the item's own file: an app, a job file, a helper
    std::optional<std::string> program;     ///< what runs
    std::optional<std::string> application; ///< the app that it belongs to
    std::set<LaunchTrigger> triggers;
    LoginItemState state = LoginItemState::unknown;
    bool isBroken = false; ///< its program is gone
    bool isRunning = false;
    LoginItemControl control;
    LoginItemSource source = LoginItemSource::openAtLogin;

    static std::string makeID(LoginItemKind kind, const std::string& path);

    bool operator==(const LoginItem&) const = default;
};

} // namespace norvale
