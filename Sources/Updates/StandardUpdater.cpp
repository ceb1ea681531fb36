#include "StandardUpdater.h"

#include "UpdateKeys.h"

#include <CoreKit/AppEnvironment.h>
#include <Desktop/Alert.h>
#include <Text/Localized.h>

namespace norvale {

using mac::localized;

static void tell(std::string title, std::string message) {
    mac::runAlert({.title = std::move(title), .message = std::move(message), .isWarning = false});
}

StandardUpdater::StandardUpdater(const mac::Bundle& bundle, UpdaterDelegate& delegate) :
    appName_(AppEnvironment::appNameOf(bundle)),
    feedURL_(bundle.infoText(UpdateKeys::feed).value_or("")),
    version_(bundle.infoText("CFBundleVersion").value_or("")),
    displayVersion_(bundle.infoText("CFBundleShortVersionString").value_or("")),
    delegate_(delegate) {}

void StandardUpdater::start() { regularChecks_ = mac::start(checkRegularly()); }

void StandardUpdater::checkForUpdates() {
    bool isStarted = !regularChecks_.isFinished();
    if (!isStarted)
        tell(localized("Updates could not be checked."),
             localized("The newest version is on the %@ website.", appName_));
    else if (check_.isFinished())
        check_ = mac::start(check(true));
}

mac::Task<> StandardUpdater::checkRegularly() {
    while (!mac::isCancelled()) {
        co_await check(false);
        co_await mac::sleepFor(std::chrono::duration_cast<std::chrono::nanoseconds>(checkInterval()));
    }
}

mac::Task<> StandardUpdater::check(bool isAskedFor) {
    auto found = co_await mac::onWorker([feed = feedURL_, version = version_] { return findUpdate(feed, version); });
    if (!found) {
        delegate_.didAbort(found.error());
        if (isAskedFor) tell(localized("Updates could not be checked."), localized("Try again later."));
    } else if (*found) {
        delegate_.didFindUpdate(**found);
        tell(localized("%@ %@ is available.", appName_, (*found)->displayVersion),
             localized("You have %@. The new version is on the %@ website.", displayVersion_, appName_));
    } else {
        delegate_.didNotFindUpdate();
        if (isAskedFor)
            tell(localized("%@ is up to date.", appName_), localized("%@ is the newest version.", displayVersion_));
    }
}

} // namespace norvale
