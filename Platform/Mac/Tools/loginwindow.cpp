// Opens the apps that were open when the user logged out, as the system does when he comes back, and those that he
// wants to open at login.

#include <Files/PropertyListFile.h>
#include <Services/SharedFileList.h>
#include <Services/Users.h>
#include <Services/Workspace.h>

static void open(const std::string& app) {
    (void)mac::Workspace::shared().openApplication(app); // one may be gone by now
}

int main() {
    const auto settings =
        mac::readPropertyList(mac::homeFolder() + "/Library/Preferences/ByHost/com.apple.loginwindow.plist");
    const auto* apps = settings.find("TALAppsToRelaunchAtLogin");
    if (apps && apps->array())
        for (const auto& app : *apps->array())
            open(app.text("Path").value_or(""));

    const auto list = mac::SharedFileList::create(mac::SharedFileList::Kind::sessionLoginItems);
    const auto items = list ? list->snapshot() : std::nullopt;
    if (!items) return 0;
    for (const auto& item : *items)
        if (item.path) open(*item.path);
}
