#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// The name of a file in a Library folder without what tells its kind: "com.example.app.plist": "com.example.app".
std::string_view withoutEntrySuffix(std::string_view name);

/// What stands between the dots, without empty parts.
std::vector<std::string> identifierParts(std::string_view identifier);

} // namespace norvale
