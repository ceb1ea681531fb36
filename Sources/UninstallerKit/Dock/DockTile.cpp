#include "DockTile.h"

#include <Data/Json.h>

namespace norvale {

mac::Json DockTile::toJson() const {
    return {{"guid", guid}, {"index", index}, {"appPath", mac::toJson(appPath)}, {"label", mac::toJson(label)}};
}

std::expected<DockTile, std::string> DockTile::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(DockTile{
        .guid = fields.required<std::int64_t>("guid"),
        .index = fields.required<std::int64_t>("index"),
        .appPath = fields.required<std::string>("appPath"),
        .label = fields.required<std::string>("label"),
    });
}

} // namespace norvale
