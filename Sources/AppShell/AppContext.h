#pragma once

#include "AppUpdater.h"
#include "EditionExtras.h"

#include <AccessKit/AccessStore.h>
#include <CleanerUI/CleanupSession.h>
#include <CommonUI/RunningWork.h>
#include <CoreKit/AppEnvironment.h>

#include <vector>

namespace norvale {

/// Everything that lives as long as the app. Each section's state is in its session, so its screen can come and go.
struct AppContext {
    /// The extras and the updater are those of the edition, if it has them.
    AppContext(Edition edition, EditionExtras* editionExtras, AppUpdater* editionUpdater) :
        environment(AppEnvironment::of(edition)), access(edition), extras(editionExtras), updater(editionUpdater) {}

    const AppEnvironment environment;
    AccessStore access;
    EditionExtras* const extras;
    AppUpdater* const updater;

    CleanupSession cleanupSession{access, extras ? &extras->systemCleaner() : nullptr};

    /// The sessions that remove something or put it back: the app waits for them before it quits.
    const std::vector<RunningWork*> work{&cleanupSession};
};

} // namespace norvale
