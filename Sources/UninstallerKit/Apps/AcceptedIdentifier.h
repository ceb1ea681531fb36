#pragma once

#include <optional>
#include <string>

namespace norvale {

/// The identifier that a program gives itself; nothing when it is longer than any file's name. Every beginning of an
/// identifier is looked up, so one of a million parts would take all memory.
std::optional<std::string> acceptedIdentifier(std::optional<std::string> identifier);

} // namespace norvale
