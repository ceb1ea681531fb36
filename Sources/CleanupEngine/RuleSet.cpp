/*
 * Reads the rule file's JSON into structs. Each fromJson wraps one object in JsonFields, asks for
 * its keys as required or optional, and lets result() give back the struct or an error text. Only
 * the form is settled here; whether ids, categories, roots and owners make sense is checked in
 * RuleLoader.
 */
#include "RuleSet.h"

#include <Data/Json.h>

#include <algorithm>

namespace norvale {
namespace {

// A missing key gives an empty list, so users of the struct needn't tell the two apart.
template <class T>
std::vector<T> listOrNone(mac::JsonFields& fields, std::string_view key) {
    return fields.optional<std::vector<T>>(key).value_or(std::vector<T>());
}

} // namespace

bool CleanupRule::needs(Requirement requirement) const { return std::ranges::count(requirements, requirement) > 0; }

std::expected<RuleCategory, std::string> RuleCategory::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(RuleCategory{
        .id = fields.required<std::string>("id"),
        .title = fields.required<std::string>("title"),
    });
}

std::expected<CleanupRule, std::string> CleanupRule::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    // Risk, selection and delete mode are asked for as required, so a rule file has to state them
    // and not lean on the defaults in the struct. The key "requires" fills requirements, because
    // that word is a C++ keyword and can't name a field.
    return fields.result(CleanupRule{
        .id = fields.required<std::string>("id"),
        .category = fields.required<std::string>("category"),
        .title = fields.required<std::string>("title"),
        .summary = fields.required<std::string>("summary"),
        .roots = fields.required<std::vector<std::string>>("roots"),
        .items = fields.required<ItemMode>("items"),
        .keepLinks = listOrNone<std::string>(fields, "keepLinks"),
        .exclude = listOrNone<std::string>(fields, "exclude"),
        .excludeRoots = listOrNone<std::string>(fields, "excludeRoots"),
        .risk = fields.required<Risk>("risk"),
        .selected = fields.required<bool>("selected"),
        .deleteMode = fields.required<DeleteMode>("deleteMode"),
        .requirements = fields.required<std::vector<Requirement>>("requires"),
        .apps = listOrNone<std::string>(fields, "apps"),
        .appleFoldersNeedFullDisk = fields.optional<bool>("appleFoldersNeedFullDisk").value_or(false),
    });
}

std::expected<OwnerEntry, std::string> OwnerEntry::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    // usedBy stays optional instead of going through listOrNone, because isValidOwnerEntry accepts
    // a missing list but rejects an empty one.
    return fields.result(OwnerEntry{
        .match = fields.required<std::string>("match"),
        .name = fields.required<std::string>("name"),
        .app = fields.optional<std::string>("app"),
        .iconApp = fields.optional<std::string>("iconApp"),
        .usedBy = fields.optional<std::vector<std::string>>("usedBy"),
    });
}

std::expected<RuleSet, std::string> RuleSet::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    // A file may leave out the owners; an OwnerTable made from none answers null for each item.
    return fields.result(RuleSet{
        .version = fields.required<std::int64_t>("version"),
        .categories = fields.required<std::vector<RuleCategory>>("categories"),
        .rules = fields.required<std::vector<CleanupRule>>("rules"),
        .appleNames = listOrNone<std::string>(fields, "appleNames"),
        .owners = listOrNone<OwnerEntry>(fields, "owners"),
    });
}

} // namespace norvale
