#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace norvale {

/// What the names of leftover files say.
namespace LeftoverNames {

/// The identifier that an entry's name carries: "ABCDE12345.group.com.example.tool.plist": "com.example.tool".
std::optional<std::string> entryIdentifier(std::string_view name);

/// At least three parts of ASCII letters, digits, "-" and "_".
bool looksLikeIdentifier(std::string_view text);

/// Whether a lower-case identifier is one of macOS.
bool isSystemIdentifier(const std::string& identifier);

/// The developer and the app: "com.example.12345.tool.helper": "com.example.tool".
std::string groupKey(const std::string& identifier);

/// Numbers and codes that a program made up: "5F3A9C1D2B".
bool isGeneratedComponent(std::string_view part);

} // namespace LeftoverNames

} // namespace norvale
