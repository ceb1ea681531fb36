/*
 * Gives skip reasons their texts and their JSON form. One English text for each kind serves both
 * the journal and, through mac::localized, the user. A running app is the exception throughout:
 * its reason carries a name, which goes into the text and the payload.
 */
#include "SkipReason.h"

#include <Data/Json.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

/// In English.
std::string_view textOf(SkipReason::Kind kind) {
    using enum SkipReason::Kind;
    // These texts are also what mac::localized is given, so a changed wording changes its lookup
    // as well.
    switch (kind) {
    case protectedPath: return "protected location";
    case outsideRoot: return "outside rule root";
    case notFound: return "not found";
    case symlinkedPath: return "symbolic link leads outside root";
    case rootNotDirectory: return "root is not a folder";
    case containsMountPoint: return "contains a mounted volume";
    case mountCheckFailed: return "mounted volumes could not be checked";
    case appRunning: return "%@ is running";
    case cancelled: return "cancelled";
    case requiresAdmin: return "requires an administrator";
    case changedSinceScan: break;
    }
    return "changed since scan";
}

} // namespace

SkipReason SkipReason::running(std::string app) {
    SkipReason reason = appRunning;
    reason.app = std::move(app);
    return reason;
}

std::string SkipReason::journalText() const {
    // The text for a running app holds the placeholder "%@", which only localizedText fills in, so
    // the journal's sentence is put together here.
    return kind == appRunning ? app + " is running" : std::string(textOf(kind));
}

std::string SkipReason::localizedText() const {
    return kind == appRunning ? mac::localized(textOf(kind), app) : mac::localized(textOf(kind));
}

mac::Json SkipReason::toJson() const {
    return mac::makeCase(mac::caseName(kind), kind == appRunning ? mac::Json{{"_0", app}} : mac::Json::object());
}

std::expected<SkipReason, std::string> SkipReason::fromJson(const mac::Json& json) {
    auto found = mac::readCase<Kind>(json);
    if (!found) return std::unexpected(found.error());
    SkipReason reason = *mac::caseNamed<Kind>(found->name);
    mac::JsonFields payload(found->payload);
    // Equality covers `app` too. The test works because `reason` was just made from its kind and
    // `app` is still empty.
    if (reason == appRunning) reason.app = payload.required<std::string>("_0");
    return payload.result(reason);
}

} // namespace norvale
