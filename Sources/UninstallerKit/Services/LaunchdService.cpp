#include "LaunchdService.h"

#include <Data/Json.h>
#include <SafeDelete/PathCoding.h>
#include <SafeDelete/PathRules.h>

namespace norvale {

mac::Json LaunchdService::toJson() const {
    mac::Json json{{"label", label},
                   {"scope", mac::toJson(scope)},
                   {"source", encodePath(source)},
                   {"ownership", ownership.toJson()}};
    mac::putOptional(json, "appPath", appPath.transform(pathText));
    return json;
}

std::expected<LaunchdService, std::string> LaunchdService::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(LaunchdService{
        .label = fields.required<std::string>("label"),
        .scope = fields.required<Scope>("scope"),
        .source = standardizedPath(requiredPath(fields, "source")),
        .ownership = fields.required<LaunchdOwnership>("ownership"),
        .appPath = fields.optional<std::string>("appPath").transform(pathOfText),
    });
}

} // namespace norvale
