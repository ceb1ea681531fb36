#pragma once

#include "RuleError.h"
#include "RuleSet.h"

#include <expected>
#include <string>
#include <string_view>

/// Turns a rule file into rules that may be trusted: which folders can be searched for junk at all is decided here.
namespace norvale::RuleLoader {

/// The file that comes with the app, read anew.
std::expected<RuleSet, RuleError> load();

/// The same for a file's bytes.
std::expected<RuleSet, RuleError> parse(std::string_view bytes);

/// Whether a rule may search this folder of the home folder ("~/…"). A "*" stands for any part of one folder's name,
/// but not near the home folder and not at the end.
bool isAllowedHomeRoot(std::string_view root);

} // namespace norvale::RuleLoader
