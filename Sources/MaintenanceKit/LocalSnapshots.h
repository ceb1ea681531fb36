#pragma once

#include <Data/Dates.h>

#include <expected>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The snapshots that Time Machine keeps on the startup disk. The questions run the system's tool and block.
namespace norvale::LocalSnapshots {

/// When they were taken, oldest first. The error is the tool's text, or why it couldn't be started.
std::expected<std::vector<mac::Date>, std::string> list();

/// Reads the tool's output.
std::vector<mac::Date> parse(std::string_view output, mac::TimeZone zone = mac::TimeZone::local);

/// Nothing when it can't be told.
std::optional<bool> isBackingUp();
/// The same, from the tool's output.
std::optional<bool> parseIsBackingUp(const std::string& output);

} // namespace norvale::LocalSnapshots
