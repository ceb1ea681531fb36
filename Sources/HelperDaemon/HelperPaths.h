#pragma once

#include <SafeDelete/ApplicationRoots.h>
#include <SafeDelete/PathRules.h>

#include <optional>
#include <string>

/// The places that the helper knows.
namespace norvale::HelperPaths {

/// Where the helper's own program lay when this was first asked, at its start: the system's answer follows an app that
/// is renamed.
const std::optional<std::string>& ownExecutable();

/// The folder with "helper.log" and the journal.
const std::string& logDirectory();
/// Where every removal is written down.
const std::string& journal();

/// The only folder out of which the helper moves apps.
const ApplicationRoots::Roots& applicationRoots();

/// What no request may touch: the helper's logs and the app that it came with.
const PathList& protectedTrees();

} // namespace norvale::HelperPaths
