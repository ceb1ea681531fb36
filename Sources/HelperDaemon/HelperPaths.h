#pragma once

#include <SafeDelete/ApplicationRoots.h>
#include <SafeDelete/PathRules.h>

#include <optional>
#include <string>

/// The places that the helper knows.
namespace norvale::HelperPaths {

/// The helper's own program, as the system names it.
std::optional<std::string> ownExecutable();

/// The folder with "helper.log" and the journal.
const std::string& logDirectory();
/// Where every removal is written down.
const std::string& journal();

/// The only folder out of which the helper moves apps.
const ApplicationRoots::Roots& applicationRoots();

/// What no request may touch: the helper's logs and the app that it came with.
const PathList& protectedTrees();

} // namespace norvale::HelperPaths
