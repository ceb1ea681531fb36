/*
 * Turns tiles into JSON and back, and collects their labels. toJson and fromJson must agree on the
 * keys, and pathText and pathOfText belong together as the two directions for appPath.
 */
#include "DockTile.h"

#include <Data/Json.h>
#include <SafeDelete/PathCoding.h>

#include <algorithm>

namespace norvale {

std::vector<std::string> DockTile::labels(const std::vector<DockTile>& tiles) {
    std::vector<std::string> labels;
    std::ranges::transform(tiles, std::back_inserter(labels), &DockTile::label);
    return labels;
}

mac::Json DockTile::toJson() const {
    return {{"guid", guid}, {"index", index}, {"appPath", pathText(appPath)}, {"label", mac::toJson(label)}};
}

std::expected<DockTile, std::string> DockTile::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    // The fields are all read before result is called, so it can answer for each of them.
    return fields.result(DockTile{
        .guid = fields.required<std::int64_t>("guid"),
        .index = fields.required<std::int64_t>("index"),
        .appPath = pathOfText(fields.required<std::string>("appPath")),
        .label = fields.required<std::string>("label"),
    });
}

} // namespace norvale
