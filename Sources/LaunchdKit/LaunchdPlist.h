#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace norvale {

namespace LaunchdLabel {

/// Whether a job of this label may be stopped, started or switched at all: never one of macOS itself.
bool isValid(std::string_view label);

} // namespace LaunchdLabel

namespace LaunchdPlist {

/// The label in a job's property list.
std::optional<std::string> label(const std::string& plist);
/// The identifier of an app.
std::optional<std::string> bundleIdentifier(const std::string& bundle);

} // namespace LaunchdPlist

} // namespace norvale
