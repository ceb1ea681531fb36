/*
 * Picks a name to show for an open app and converts its details to JSON and back.
 */
#include "RunningAppInfo.h"

#include <Data/Json.h>
#include <Text/Localized.h>

namespace norvale {

std::string RunningAppInfo::displayName() const {
    if (!names.empty()) return names.front();
    return bundleID ? *bundleID : mac::localized("An app");
}

mac::Json RunningAppInfo::toJson() const {
    mac::Json json = {{"names", names}};
    mac::putOptional(json, "bundleID", bundleID);
    return json;
}

// An app without a bundle identifier is accepted, but `names` must be there, even if the list is
// empty; displayName then falls back.
std::expected<RunningAppInfo, std::string> RunningAppInfo::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(RunningAppInfo{
        .bundleID = fields.optional<std::string>("bundleID"),
        .names = fields.required<std::vector<std::string>>("names"),
    });
}

} // namespace norvale
