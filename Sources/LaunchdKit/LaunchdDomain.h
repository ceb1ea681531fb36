#pragma once

#include <Data/JsonForward.h>

#include <compare>
#include <cstdint>
#include <expected>
#include <optional>
#include <string>

namespace norvale {

/// Where launchd keeps a job: in a user's login session or in the system.
class LaunchdDomain {
public:
    static constexpr LaunchdDomain user(std::uint32_t id) { return LaunchdDomain(id); }
    static constexpr LaunchdDomain system() { return LaunchdDomain(std::nullopt); }

    /// Nothing for the system's domain.
    constexpr std::optional<std::uint32_t> userID() const { return userID_; }

    /// What launchctl calls it: "gui/501" or "system".
    std::string target() const;

    auto operator<=>(const LaunchdDomain&) const = default;

    mac::Json toJson() const;
    static std::expected<LaunchdDomain, std::string> fromJson(const mac::Json& json);

private:
    constexpr explicit LaunchdDomain(std::optional<std::uint32_t> userID) : userID_(userID) {}

    std::optional<std::uint32_t> userID_;
};

} // namespace norvale
