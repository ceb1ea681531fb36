#include "AppLauncher.h"

#include "AppDelegate.h"

namespace norvale {

int AppLauncher::run(int& argc, char** argv, Edition edition, EditionExtras* extras, AppUpdater* updater) {
    Application application(argc, argv);
    AppContext context(edition, extras, updater);
    AppDelegate delegate(context);
    delegate.finishLaunching();
    return application.run();
}

} // namespace norvale
