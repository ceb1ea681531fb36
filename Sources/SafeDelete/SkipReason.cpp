/*
 * Gives each reason for skipping an item its texts and its JSON form. The kind is an index into a
 * table of English texts, which serve as journal text and as keys for the translation. The running
 * app is the one reason with a value of its own, the app's name, so each conversion treats it
 * separately.
 */
#include "SkipReason.h"

#include <Data/Json.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

/// The English text of each reason, in the order of the cases.
constexpr std::string_view texts[] = {
    "protected location",
    "outside rule root",
    "not found",
    "symbolic link leads outside root",
    "root is not a folder",
    "contains a mounted volume",
    "mounted volumes could not be checked",
    "%@ is running",
    "cancelled",
    "requires an administrator",
    "changed since scan",
};
// Compares just the number of texts with the number of cases. A case moved within the enum still
// compiles but gets the wrong text, so the order must be kept by hand.
static_assert(std::size(texts) == mac::allCases<SkipReason::Kind>.size());

std::string_view textOf(SkipReason::Kind kind) { return texts[static_cast<std::size_t>(kind)]; }

} // namespace

SkipReason SkipReason::running(std::string app) {
    SkipReason reason = appRunning;
    reason.app = std::move(app);
    return reason;
}

std::string SkipReason::journalText() const {
    // The table's text for this kind holds a placeholder that is filled in just for the translated
    // form, so the journal's sentence is put together here.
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
    // "_0" is the key that toJson writes, and it is required for this kind alone.
    if (reason == appRunning) reason.app = payload.required<std::string>("_0");
    return payload.result(reason);
}

} // namespace norvale
