// System Settings ADDRESS: shows the page that an app asks for.

#include "SettingsView.h"

#include <Desktop/Application.h>
#include <Desktop/Window.h>
#include <Services/Bundle.h>
#include <Services/QuitRequest.h>

#include <unistd.h>

using namespace mac;

/// There is one window: the last page that was asked for takes the place of the one before.
static void quitEarlierOnes() {
    for (const auto& application : runningApplications()) {
        if (application.pid == ::getpid()) return; // those after it were started later, and end this one
        if (application.bundlePath == Bundle::main().path()) (void)requestQuit(application);
    }
}

static std::vector<MenuItem> menus() {
    return {MenuItem::submenu("System Settings", {{.title = "Quit System Settings",
                                                   .action = [] { Application::quit(); },
                                                   .shortcut = KeyChord{'q', {.command = true}}}})};
}

int main(int argc, char** argv) {
    Application application(argc, argv);
    quitEarlierOnes();
    Application::setMainMenu(menus);
    Window window(
        settings::SettingsView{argc > 1 ? argv[1] : ""},
        {.title = "System Settings", .size = Size{660, 440}, .minimumSize = Size{560, 320}, .autosaveName = "Main"});
    window.show();
    return application.run();
}
