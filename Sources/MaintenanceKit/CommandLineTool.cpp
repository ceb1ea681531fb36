/*
 * Runs a tool to its end and returns its exit status with its text. A nonzero status is still a
 * result, not an error.
 */
#include "CommandLineTool.h"

#include <Data/Utf8.h>
#include <Services/Process.h>
#include <Text/Characters.h>

namespace norvale {

std::expected<CommandLineTool::Output, std::string> CommandLineTool::run(const std::string& path,
                                                                         const std::vector<std::string>& arguments) {
    // LocalSnapshots::list returns this text as its error after a nonzero status, so the tool's
    // complaints have to be in it.
    auto result = mac::runProgram(path, arguments, {.joinsErrorToOutput = true});
    if (!result) return std::unexpected(result.error());
    return Output{result->status, mac::trimmed(mac::repairText(result->output))};
}

} // namespace norvale
