"""An app that carries its services inside: an agent, a helper app that opens at login, and a tool."""
import apps
import disk

identifier, developer = "com.harrowgate.SignalTower", "Harrowgate"
bundle = apps.app("Signal Tower", identifier, developer, "#00695c", "5.2", 4_000_000, used=12)
contents = bundle + "/Contents"

apps.program(f"{contents}/MacOS/Tower Agent", f"{identifier}.agent", developer)
disk.plist(f"{contents}/Library/LaunchAgents/{identifier}.agent.plist", {
    "Label": f"{identifier}.agent", "BundleProgram": "Contents/MacOS/Tower Agent", "RunAtLoad": True}, binary=False)

helper = f"{contents}/Library/LoginItems/Tower Helper.app"
disk.plist(f"{helper}/Contents/Info.plist", {
    "CFBundleName": "Tower Helper", "CFBundleIdentifier": f"{identifier}.helper", "CFBundleExecutable": "Tower Helper",
    "CFBundlePackageType": "APPL", "LSUIElement": True}, binary=False)
apps.program(f"{helper}/Contents/MacOS/Tower Helper", f"{identifier}.helper", developer)

# Tools are often signed with their bare name, which is also that of a tool of the user's own.
apps.program(f"{contents}/Helpers/towerctl", "towerctl", developer)
disk.file("~/Library/Caches/towerctl/index.db", 300_000, 6)
apps.finish()

disk.file(f"~/Library/Caches/{identifier}/Cache.db", 900_000, 3)
disk.plist(f"~/Library/Preferences/{identifier}.helper.plist", {"level": 3}, 3)

# The app has registered its services, which launchd runs from now on.
disk.plist("/private/var/db/com.apple.xpc.launchd/registered.plist", {
    f"{identifier}.{name}": {"File": f"{contents}/Library/{file}", "Bundle": bundle, "Domain": f"gui/{disk.person}", "Allowed": True}
    for name, file in [("agent", f"LaunchAgents/{identifier}.agent.plist"), ("helper", "LoginItems/Tower Helper.app")]})
