#pragma once

#include <LaunchdKit/LaunchdActionResult.h>
#include <LaunchdKit/LaunchdControlling.h>
#include <LaunchdKit/LaunchdOwnership.h>

#include <cstdint>
#include <expected>
#include <string>
#include <vector>

/// Stops and starts the system's launchd jobs of an app that is uninstalled. Only jobs from the system's own folder and
/// from apps in "/Applications" are touched, and only for an administrator.
namespace norvale::SystemServices {

/// A job that the helper may act on.
struct Target {
    std::string label;
    LaunchdOwnership ownership;

    bool operator==(const Target&) const = default;
};

/// Why the helper leaves the job of a file alone.
struct Refusal {
    std::string reason;

    bool operator==(const Refusal&) const = default;
};

std::expected<Target, Refusal> target(const std::string& file);

/// One result for each file, in order. They block.
std::vector<LaunchdActionResult> stop(const std::vector<std::string>& files, std::uint32_t uid,
                                      LaunchdControlling& launchd);
std::vector<LaunchdActionResult> start(const std::vector<std::string>& files, std::uint32_t uid,
                                       LaunchdControlling& launchd);

} // namespace norvale::SystemServices
