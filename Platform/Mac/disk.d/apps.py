"""Installed apps with what they keep elsewhere, and what removed apps have left behind."""
import apps
import disk

MB = 1_000_000


apps.app("Drawing Board", "com.brindleworks.DrawingBoard", "Brindleworks", "#e4572e", "4.2.1", 12 * MB)
apps.library("com.brindleworks.DrawingBoard", "Drawing Board", 2, 5)
apps.app("Fieldnotes", "com.tarnwell.Fieldnotes", "Tarnwell Software", "#29798c", "2.0", 5 * MB,
         groups=["group.com.tarnwell.shared"])
apps.library("com.tarnwell.Fieldnotes", "Fieldnotes")
disk.file("~/Library/Group Containers/group.com.tarnwell.shared/Notes.sqlite", 1 * MB, 4)
disk.file("~/Library/Containers/com.tarnwell.Fieldnotes/Data/Library/Caches/Previews.db", 1 * MB, 4)
apps.app("Tidal Player", "com.osterfold.TidalPlayer", "Osterfold", "#6b3fa0", "11.3", 9 * MB, used=400)
apps.library("com.osterfold.TidalPlayer", "Tidal Player", 1, 8)
apps.app("Longhand", "com.quillmere.Longhand", "Quillmere", "#2e7d32", "1.9.4", 6 * MB, used=95)
apps.library("com.quillmere.Longhand", "Longhand")
apps.app("Tunnel Gate", "com.pellanova.TunnelGate", "Pellanova", "#37474f", "3.1", 3 * MB, mine=False)
apps.library("com.pellanova.TunnelGate", "Tunnel Gate")
apps.app("Parlour", "com.wexbridge.Parlour", "Wexbridge", "#c2185b", "8.0.2", 16 * MB)
apps.library("com.wexbridge.Parlour", "Parlour", 6, 12)
apps.app("Pixel Garden", "com.brindleworks.PixelGarden", "Brindleworks", "#f9a825", "1.1", 7 * MB, used=700, folder="~/Applications")
chrome = apps.app("Google Chrome", "com.google.Chrome", "Google LLC", "#1a73e8", "137.0", 18 * MB, used=1)
disk.file(chrome + "/Contents/Resources/SavesBeforeQuitting")
# Safari is part of the system: where people look for it, there is a link.
safari = apps.app("Safari", "com.apple.Safari", "Software Signing", "#0a84ff", "18.5", 2 * MB, used=1, mine=False,
                  folder="/System/Cryptexes/App/System/Applications")
disk._attributes.append(f"{disk.restricted} 0 {int(disk.now) - 86400} 0 0 {safari}\n")
disk.link("/Applications/Safari.app", safari)
for name, identifier in [("Mail", "com.apple.mail"), ("Messages", "com.apple.MobileSMS")]:
    apps.app(name, identifier, "Software Signing", "#0a84ff", "16.0", MB, used=1, mine=False, folder="/System/Applications")
apps.finish()

# Removed apps.
for identifier, name in [("com.fernlocke.Recorder", "Fernlocke Recorder"), ("com.oldmoor.Converter", "Oldmoor Converter")]:
    apps.library(identifier, name, 3, 5)
disk.plist("~/Library/LaunchAgents/com.oldmoor.Converter.updater.plist", {
    "Label": "com.oldmoor.Converter.updater", "RunAtLoad": True,
    "ProgramArguments": ["/Applications/Oldmoor Converter.app/Contents/MacOS/Updater"]}, binary=False)

disk.plist("~/Library/Preferences/com.apple.dock.plist", {"persistent-apps": [
    {"GUID": 1000 + number, "tile-type": "file-tile", "tile-data": {
        "file-label": name, "bundle-identifier": identifier,
        "file-data": {"_CFURLString": f"file:///Applications/{name.replace(' ', '%20')}.app/", "_CFURLStringType": 15}}}
    for number, (name, identifier) in enumerate([
        ("Safari", "com.apple.Safari"), ("Google Chrome", "com.google.Chrome"), ("Fieldnotes", "com.tarnwell.Fieldnotes"),
        ("Parlour", "com.wexbridge.Parlour")])]})
