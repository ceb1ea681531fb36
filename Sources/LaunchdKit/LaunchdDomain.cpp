/*
 * Gives a domain its launchctl name and its JSON form, where the presence of a user ID alone
 * decides between the two cases.
 */
#include "LaunchdDomain.h"

#include <Data/Json.h>

namespace norvale {

std::string LaunchdDomain::target() const { return userID_ ? "gui/" + std::to_string(*userID_) : "system"; }

mac::Json LaunchdDomain::toJson() const {
    return userID_ ? mac::makeCase("user", {{"_0", *userID_}}) : mac::makeCase("system");
}

std::expected<LaunchdDomain, std::string> LaunchdDomain::fromJson(const mac::Json& json) {
    auto found = mac::readCase(json, {"user", "system"});
    if (!found) return std::unexpected(found.error());
    mac::JsonFields fields(found->payload);
    // Returns before "_0" is asked for, since only the user case carries an ID.
    if (found->name == "system") return fields.result(system());
    return fields.result(user(fields.required<std::uint32_t>("_0")));
}

} // namespace norvale
