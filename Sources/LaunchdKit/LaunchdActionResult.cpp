/*
 * Turns an outcome into a short text and into JSON and back, with the reason written and read only
 * for the kinds that have one.
 */
#include "LaunchdActionResult.h"

#include <Data/Json.h>

namespace norvale {

namespace {

// Relies on the order of Kind: a new kind without a reason must stand before notOurs, one with a
// reason after it.
constexpr bool hasReason(LaunchdActionResult::Kind kind) { return kind >= LaunchdActionResult::Kind::notOurs; }

} // namespace

std::string LaunchdActionResult::summary() const {
    std::string word = kind == Kind::notOurs ? "not ours" : std::string(mac::caseName(kind));
    return hasReason(kind) ? word + " (" + reason + ")" : word;
}

mac::Json LaunchdActionResult::toJson() const {
    return mac::makeCase(mac::caseName(kind), hasReason(kind) ? mac::Json{{"_0", reason}} : mac::Json::object());
}

std::expected<LaunchdActionResult, std::string> LaunchdActionResult::fromJson(const mac::Json& json) {
    auto found = mac::readCase<Kind>(json);
    if (!found) return std::unexpected(found.error());
    LaunchdActionResult result{*mac::caseNamed<Kind>(found->name), {}};
    mac::JsonFields fields(found->payload);
    if (hasReason(result.kind)) result.reason = fields.required<std::string>("_0");
    return fields.result(std::move(result));
}

} // namespace norvale
