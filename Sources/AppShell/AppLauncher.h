#pragma once

#include "AppUpdater.h"
#include "EditionExtras.h"

#include <CoreKit/Edition.h>

namespace norvale::AppLauncher {

/// Runs the app until it quits. Without `extras` there is no Maintenance section and no helper; without `updater` the
/// menu offers no updates. Returns the program's status.
int run(int& argc, char** argv, Edition edition, EditionExtras* extras = nullptr, AppUpdater* updater = nullptr);

} // namespace norvale::AppLauncher
