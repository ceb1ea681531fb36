/*
 * Converts a deletion request to JSON and back, with both paths as file URLs.
 */
#include "DeletionRequest.h"

#include "PathCoding.h"

namespace norvale {

mac::Json DeletionRequest::toJson() const {
    return {
        {"url", encodePath(url)},    {"root", encodePath(root)},         {"contentsOnly", contentsOnly},
        {"mode", mac::toJson(mode)}, {"ownerBundleIDs", ownerBundleIDs}, {"expectedBytes", expectedBytes},
    };
}

// No field may be left out: the defaults in the struct don't stand in for a missing one. A field
// added here as required makes JSON written without it unreadable, so toJson has to write it too.
std::expected<DeletionRequest, std::string> DeletionRequest::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(DeletionRequest{
        .url = requiredPath(fields, "url"),
        .root = requiredPath(fields, "root"),
        .contentsOnly = fields.required<bool>("contentsOnly"),
        .mode = fields.required<DeletionMode>("mode"),
        .ownerBundleIDs = fields.required<std::vector<std::string>>("ownerBundleIDs"),
        .expectedBytes = fields.required<std::int64_t>("expectedBytes"),
    });
}

} // namespace norvale
