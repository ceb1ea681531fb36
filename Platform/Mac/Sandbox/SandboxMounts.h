#pragma once

#include <expected>
#include <string>
#include <vector>

namespace mac::sandbox {

/// The covers over the disks, for this process and those that it starts. README.md shows what they hide.
class SandboxMounts {
public:
    /// Ends the program when something can't be mounted.
    SandboxMounts();

    /// Opens a folder until the last of these processes ends. Its path must have no links. Errors are macOS's numbers.
    std::expected<void, int> open(const std::string& folder);

private:
    std::vector<std::string> covered_;
};

} // namespace mac::sandbox
