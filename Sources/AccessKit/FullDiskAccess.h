#pragma once

#include <string>

namespace norvale {

enum class FullDiskAccessState { granted, denied, unknown };

struct FullDiskAccessProbeResult {
    FullDiskAccessState state;
    /// How the answer was reached, for the log.
    std::string detail;
};

namespace FullDiskAccessProbe {

/// Tries to open folders that macOS opens only to apps with Full Disk Access.
FullDiskAccessProbeResult probe(const std::string& home);

} // namespace FullDiskAccessProbe

} // namespace norvale
