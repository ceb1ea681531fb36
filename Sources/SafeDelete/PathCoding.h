#pragma once

#include <string>

#include <Data/Json.h>

/// Paths in JSON are file URLs. A path that ends in "/" was made as a folder's: its URL ends in "/" too, and so does
/// the path that is read back.
namespace norvale {

std::string encodePath(const std::string& path);

/// A required field that holds a file URL; anything else is a fault.
std::string requiredPath(mac::JsonFields& fields, std::string_view key);
std::optional<std::string> optionalPath(mac::JsonFields& fields, std::string_view key);

} // namespace norvale
