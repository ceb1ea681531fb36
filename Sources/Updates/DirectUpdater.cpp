/*
 * Joins the app's updater interface to StandardUpdater and turns its callbacks into log lines. The
 * checks begin with start(), provided that the bundle names a signing key. A relaunch comes last,
 * when the app has ended.
 */
#include "DirectUpdater.h"

#include "UpdateKeys.h"

#include <CoreKit/FileLogSink.h>
#include <CoreKit/Log.h>
#include <fmt/format.h>

namespace norvale {

void DirectUpdater::start() {
    // A missing key counts like an empty one. After this return, checkForUpdates() only shows the
    // notStarted() text.
    if (bundle_.infoText(UpdateKeys::signingKey).value_or("").empty()) {
        Log::app.error(fmt::format("Updater: not started, {} missing", UpdateKeys::signingKey));
        return;
    }
    updater_.start();
    Log::app.info(fmt::format("Updater: started feed={} automaticChecks={} interval={}s",
                              bundle_.infoText(UpdateKeys::feed).value_or("none"), updater_.checksAutomatically(),
                              std::int64_t(updater_.checkInterval().count())));
}

void DirectUpdater::relaunchIfInstalled() {
    // Returns if nothing was installed or the new program couldn't take over.
    updater_.relaunchIfInstalled();
    FileLogSink::shared().flush(); // may say why it came back
}

void DirectUpdater::didFindUpdate(const UpdateItem& item) {
    Log::app.info(fmt::format("Updater: found {} ({})", item.displayVersion, item.version));
}

void DirectUpdater::didNotFindUpdate() { Log::app.info("Updater: up to date"); }

void DirectUpdater::willInstallUpdate(const UpdateItem& item) {
    Log::app.info(fmt::format("Updater: installing {} ({})", item.displayVersion, item.version));
}

void DirectUpdater::didAbort(const UpdateError& error) {
    Log::app.error(fmt::format("Updater: aborted {} {}: {}", error.domain, error.code, error.description));
}

} // namespace norvale
