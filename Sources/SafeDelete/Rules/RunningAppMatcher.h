#pragma once

#include "DeletionRequest.h"
#include "RunningAppInfo.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// Tells from its path which app an item may belong to.
namespace RunningAppMatcher {

/// Lower-case names that never name an app: "caches", "application support".
bool isGenericFolderName(std::string_view name);

/// Lower-case names that may name the item's app, the best first.
std::vector<std::string> candidateNames(const std::string& item);

/// A lower-case name without its "group." or developer team in front; empty when it has neither.
std::vector<std::string> nameVariants(const std::string& name);

/// The first open app that the item belongs to.
std::optional<RunningAppInfo> runningApp(const DeletionRequest& request, const std::vector<RunningAppInfo>& apps);

} // namespace RunningAppMatcher

} // namespace norvale
