/*
 * Turns a Trash entry into JSON and back, and asks the disk whether it has left the Trash. Both
 * places are standardized on reading, so records that spell a path differently end up comparable,
 * while the owners are taken over without that step here.
 */
#include "RestoreEntry.h"

#include <Data/Json.h>
#include <SafeDelete/BirthDate.h>
#include <SafeDelete/PathCoding.h>
#include <SafeDelete/PathRules.h>

namespace norvale {

bool RestoreEntry::hasLeftTrash() const { return norvale::hasLeftTrash(trashed, birth); }

mac::Json RestoreEntry::toJson() const {
    mac::Json json{{"original", encodePath(original)},
                   {"trashed", encodePath(trashed)},
                   {"isBundle", isBundle},
                   {"owners", pathTexts(owners)}};
    // The only field that a record may lack; the other four are required by fromJson.
    mac::putOptional(json, "birth", birth);
    return json;
}

std::expected<RestoreEntry, std::string> RestoreEntry::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(RestoreEntry{
        .original = standardizedPath(requiredPath(fields, "original")),
        .trashed = standardizedPath(requiredPath(fields, "trashed")),
        .isBundle = fields.required<bool>("isBundle"),
        .owners = pathsOfTexts(fields.required<std::vector<std::string>>("owners")),
        .birth = fields.optional<std::int64_t>("birth"),
    });
}

} // namespace norvale
