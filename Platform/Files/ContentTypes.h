#pragma once

#include <optional>
#include <string_view>

/// The system's identifiers for the kinds of files: "com.adobe.pdf".
namespace mac {

/// For an extension in small letters; nothing when nobody has declared it.
std::optional<std::string_view> typeIdentifier(std::string_view extension);

/// The usual extension of such files: "pdf".
std::optional<std::string_view> usualExtension(std::string_view typeIdentifier);

} // namespace mac
