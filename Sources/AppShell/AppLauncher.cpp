#include "AppLauncher.h"

#include "AppDelegate.h"

#include <Services/Bundle.h>
#include <Text/StringTables.h>

namespace norvale {

int AppLauncher::run(int& argc, char** argv, Edition edition, EditionExtras* extras, AppUpdater* updater) {
    mac::setStringTables(mac::Bundle::main().stringTables());
    // Neither is ever destroyed: workers may still be busy with a search when the user quits.
    static auto& application = *new Application(argc, argv);
    static auto& context = *new AppContext(edition, extras, updater);
    AppDelegate delegate(context);
    delegate.finishLaunching();
    return application.run();
}

} // namespace norvale
