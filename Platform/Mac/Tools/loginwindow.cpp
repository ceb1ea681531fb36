// Opens the apps that were open when the user logged out, as the system does when he comes back.

#include <Files/PropertyListFile.h>
#include <Services/Users.h>
#include <Services/Workspace.h>

int main() {
    const auto settings =
        mac::readPropertyList(mac::homeFolder() + "/Library/Preferences/ByHost/com.apple.loginwindow.plist");
    const auto* apps = settings.find("TALAppsToRelaunchAtLogin");
    if (!apps || !apps->array()) return 0;
    for (const auto& app : *apps->array())
        (void)mac::Workspace::shared().openApplication(app.text("Path").value_or("")); // one may be gone by now
}
