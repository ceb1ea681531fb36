/*
 * Compares a loaded job with the owner it should have, and carries that expectation as JSON.
 */
#include "LaunchdOwnership.h"

#include <Data/Json.h>
#include <Text/Compare.h>

namespace norvale {

std::optional<std::string> LaunchdOwnership::mismatch(const LaunchdJobStatus& status) const {
    const auto& [path, parent, pid] = status;
    switch (kind) {
    case Kind::plistFile:
        // An absent path equals no value, so it counts as a mismatch; the answer then names the
        // parent app, or "elsewhere" without one.
        if (path == value) return {};
        return "loaded from " + path.value_or(parent.value_or("elsewhere"));
    case Kind::parentBundle:
        // Identifiers match in any case, "org.Example.App" like "org.example.app", while a path
        // must match exactly.
        if (parent && mac::equalIgnoringCase(*parent, value)) return {};
        return "set up by " + parent.value_or(path.value_or("something else"));
    }
}

mac::Json LaunchdOwnership::toJson() const { return mac::makeCase(mac::caseName(kind), {{"_0", value}}); }

std::expected<LaunchdOwnership, std::string> LaunchdOwnership::fromJson(const mac::Json& json) {
    auto found = mac::readCase<Kind>(json);
    if (!found) return std::unexpected(found.error());
    mac::JsonFields fields(found->payload);
    return fields.result(LaunchdOwnership{*mac::caseNamed<Kind>(found->name), fields.required<std::string>("_0")});
}

} // namespace norvale
