/*
 * Turns an app of the history into JSON and back, sending the path through pathText and
 * pathOfText; a missing bundle identifier is no error when reading, while the name and the path
 * are required.
 */
#include "UninstalledApp.h"

#include <Data/Json.h>
#include <SafeDelete/PathCoding.h>

namespace norvale {

mac::Json UninstalledApp::toJson() const {
    mac::Json json{{"name", name}, {"path", pathText(path)}};
    mac::putOptional(json, "bundleIdentifier", bundleIdentifier);
    return json;
}

std::expected<UninstalledApp, std::string> UninstalledApp::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(UninstalledApp{
        .name = fields.required<std::string>("name"),
        .path = pathOfText(fields.required<std::string>("path")),
        .bundleIdentifier = fields.optional<std::string>("bundleIdentifier"),
    });
}

} // namespace norvale
