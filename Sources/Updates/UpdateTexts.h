#pragma once

#include "UpdateFeed.h"

#include <Desktop/Alert.h>

/// What the updater tells and asks. `has` is the version that runs, `item` the newer one.
namespace norvale::UpdateTexts {

inline constexpr int install = 0; ///< the answer to `available`

mac::Alert available(const std::string& appName, const UpdateItem& item, const std::string& has);
mac::Alert upToDate(const std::string& appName, const std::string& has);
mac::Alert notChecked();
/// For an app that doesn't update itself.
mac::Alert notStarted(const std::string& appName);
mac::Alert notInstalled(const std::string& appName, const UpdateItem& item, const UpdateError& error);
/// Something is being removed or put back, or a question is open.
mac::Alert notNow(const std::string& appName, const UpdateItem& item);

} // namespace norvale::UpdateTexts
