#pragma once

#include "HelpDocument.h"

#include <CoreKit/Edition.h>

#include <expected>
#include <optional>

/// Reads "Help.md". The head of that file explains its format.
namespace norvale::HelpParser {

/// The file in that language, else the general one, where the app has it.
std::optional<std::string> fileURL(const std::optional<std::string>& language);
/// The error is a text for the log.
std::expected<std::string, std::string> readText(const std::optional<std::string>& language);

/// What the edition shows of the text. The first mistake in it ends the parse; the error names its place.
std::expected<HelpDocument, std::string> parse(std::string_view text, Edition edition);

/// Both together.
std::expected<HelpDocument, std::string> load(const std::optional<std::string>& language, Edition edition);

} // namespace norvale::HelpParser
