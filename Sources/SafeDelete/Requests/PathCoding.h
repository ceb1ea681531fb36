#pragma once

#include <string>
#include <vector>

#include <Data/Json.h>

/// Paths in JSON are file URLs. A path that ends in "/" was made as a folder's: its URL ends in "/" too, and so does
/// the path that is read back.
namespace norvale {

std::string encodePath(const std::string& path);

/// A required field that holds a file URL; anything else is a fault.
std::string requiredPath(mac::JsonFields& fields, std::string_view key);
std::optional<std::string> optionalPath(mac::JsonFields& fields, std::string_view key);

/// Some fields hold the plain path instead. One that isn't valid UTF-8 would be repaired there, and lead nowhere: it is
/// a file URL, too.
std::string pathText(const std::string& path);
std::string pathOfText(const std::string& text);
std::vector<std::string> pathTexts(std::vector<std::string> paths);
std::vector<std::string> pathsOfTexts(std::vector<std::string> texts);

} // namespace norvale
