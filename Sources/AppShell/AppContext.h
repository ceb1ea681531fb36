#pragma once

#include "AppUpdater.h"
#include "EditionExtras.h"

#include <AccessKit/AccessStore.h>
#include <CleanerUI/CleanupSession.h>
#include <CoreKit/AppEnvironment.h>
#include <DuplicatesUI/DuplicatesSession.h>
#include <LargeFilesUI/LargeFilesSession.h>
#include <PerformanceUI/PerformanceSession.h>
#include <PrivacyUI/PrivacySession.h>
#include <SimilarImagesUI/SimilarImagesSession.h>
#include <SpaceLensUI/SpaceLensSession.h>
#include <UninstallerUI/UninstallerSession.h>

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
    UninstallerSession uninstallerSession{access, extras ? &extras->uninstallHelper() : nullptr};
    LargeFilesSession largeFilesSession{access};
    DuplicatesSession duplicatesSession{access};
    SimilarImagesSession similarImagesSession{access};
    SpaceLensSession spaceLensSession{access};
    PerformanceSession performanceSession{access, extras ? extras->launchAgentSwitch() : nullptr};
    PrivacySession privacySession{access};
};

} // namespace norvale
