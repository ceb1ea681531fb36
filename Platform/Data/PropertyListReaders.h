#pragma once

#include <expected>
#include <string>
#include <string_view>

#include <Data/PropertyList.h>

/// The three forms that PropertyList::parse reads.
namespace mac {

/// Deeper lists are refused: every walk over a value uses the stack.
inline constexpr int deepestPropertyList = 512;

using PropertyListResult = std::expected<PropertyList, std::string>;

/// The text as UTF-8, whatever Unicode encoding its first bytes tell of.
std::string propertyListText(std::string_view bytes);

PropertyListResult readBinaryPropertyList(std::string_view bytes);
PropertyListResult readXmlPropertyList(std::string_view text);

/// `{ key = value; list = (1, 2); bytes = <0fbd77>; }`, and the .strings form without the outer braces. Its numbers
/// are texts.
PropertyListResult readOldPropertyList(std::string_view text);

} // namespace mac
