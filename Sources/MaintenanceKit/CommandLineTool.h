#pragma once

#include <cstdint>
#include <expected>
#include <string>
#include <vector>

namespace norvale::CommandLineTool {

struct Output {
    std::int32_t status = 0;
    /// All that the tool wrote, without white space around it.
    std::string text;
};

/// Blocks until the tool has ended. The error says why it couldn't be started.
std::expected<Output, std::string> run(const std::string& path, const std::vector<std::string>& arguments);

} // namespace norvale::CommandLineTool
