#include "RestoreEntry.h"

#include <Data/Json.h>
#include <SafeDelete/PathCoding.h>
#include <SafeDelete/PathRules.h>

namespace norvale {

mac::Json RestoreEntry::toJson() const {
    return {{"original", encodePath(original)},
            {"trashed", encodePath(trashed)},
            {"isBundle", isBundle},
            {"owners", mac::toJson(owners)}};
}

std::expected<RestoreEntry, std::string> RestoreEntry::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(RestoreEntry{
        .original = standardizedPath(requiredPath(fields, "original")),
        .trashed = standardizedPath(requiredPath(fields, "trashed")),
        .isBundle = fields.required<bool>("isBundle"),
        .owners = fields.required<std::vector<std::string>>("owners"),
    });
}

} // namespace norvale
