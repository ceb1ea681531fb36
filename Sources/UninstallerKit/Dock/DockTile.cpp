#include "DockTile.h"

#include <Data/Json.h>
#include <SafeDelete/PathCoding.h>

namespace norvale {

mac::Json DockTile::toJson() const {
    return {{"guid", guid}, {"index", index}, {"appPath", pathText(appPath)}, {"label", mac::toJson(label)}};
}

std::expected<DockTile, std::string> DockTile::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(DockTile{
        .guid = fields.required<std::int64_t>("guid"),
        .index = fields.required<std::int64_t>("index"),
        .appPath = pathOfText(fields.required<std::string>("appPath")),
        .label = fields.required<std::string>("label"),
    });
}

} // namespace norvale
