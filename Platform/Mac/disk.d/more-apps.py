"""Apps that an uninstall must look at twice, files that two of them share, and apps that are open."""
import os

import apps
import disk

MB = 1_000_000

# From the App Store: it belongs to the system.
lantern = apps.app("Paper Lantern", "com.lumenfold.PaperLantern", "Lumenfold", "#ef6c00", "3.2", 6 * MB, used=20, mine=False)
disk.file(lantern + "/Contents/_MASReceipt/receipt", 4000)
disk.file("~/Library/Containers/com.lumenfold.PaperLantern/Data/Documents/Evening.lantern", 2 * MB, 20)

# Two copies of one app. What they keep belongs to both.
apps.app("Inkwell", "com.quillmere.Inkwell", "Quillmere", "#1565c0", "2.1", 5 * MB, used=2)
apps.app("Inkwell", "com.quillmere.Inkwell", "Quillmere", "#1565c0", "1.8", 4 * MB, used=300, folder="~/Applications")
apps.library("com.quillmere.Inkwell", "Inkwell")

# Shares its notes with Fieldnotes.
apps.app("Field Map", "com.tarnwell.FieldMap", "Tarnwell Software", "#00838f", "1.3", 8 * MB, groups=["group.com.tarnwell.shared"])
apps.library("com.tarnwell.FieldMap", "Field Map", 3)

# In no application folder: their files are neither leftovers, nor Parlour's.
apps.app("Night Sky", "com.starhollow.NightSky", "Starhollow", "#283593", "0.9", 3 * MB, folder="~/Downloads")
apps.library("com.starhollow.NightSky", "Night Sky")
apps.app("Parlour Beta", "com.wexbridge.Parlour.beta", "Wexbridge", "#ad1457", "9.0", 4 * MB, folder="~/Downloads")
disk.plist("~/Library/Preferences/com.wexbridge.Parlour.beta.plist", {"channel": "beta"}, 3)

# These are open. The first quits when it is asked to, the second a few seconds later, the third stays. That one and the
# fourth use much memory, the last keeps the Mac awake.
opened = [apps.app("Metronome", "com.tempowerk.Metronome", "Tempowerk", "#5d4037", "1.0", MB),
          apps.app("Score Writer", "com.tempowerk.ScoreWriter", "Tempowerk", "#8d6e63", "6.4", 7 * MB),
          apps.app("Wave Deck", "com.tempowerk.WaveDeck", "Tempowerk", "#00897b", "2.2", 5 * MB),
          apps.app("Plan Chest", "com.fennelby.PlanChest", "Fennelby", "#455a64", "7.0", 6 * MB),
          apps.app("Lamplight", "com.corrowdale.Lamplight", "Corrowdale", "#f57f17", "1.5", 3 * MB)]
disk.file(opened[1] + "/Contents/Resources/SavesBeforeQuitting")
disk.file(opened[2] + "/Contents/Resources/AsksBeforeQuitting")
disk.file(opened[2] + "/Contents/Resources/HoldsMemory", text="120")
disk.file(opened[3] + "/Contents/Resources/HoldsMemory", text="180")
disk.file(opened[4] + "/Contents/Resources/KeepsMacAwake", text="Playing a film")
apps.library("com.tempowerk.ScoreWriter", "Score Writer", 4)
apps.library("com.tempowerk.WaveDeck", "Wave Deck")
disk.plist("~/Library/Preferences/ByHost/com.apple.loginwindow.plist", {
    "TALAppsToRelaunchAtLogin": [{"Path": path, "Hide": False} for path in opened]})
apps.finish()

# What installers add: a plug-in, and the receipt of a package.
disk.plist("~/Library/QuickLook/Drawing Board.qlgenerator/Contents/Info.plist", {
    "CFBundleIdentifier": "com.brindleworks.DrawingBoard.preview", "CFBundleName": "Drawing Board Preview"}, binary=False)
receipt = "/private/var/db/receipts/com.pellanova.pkg.gate"
disk.plist(receipt + ".plist", {"PackageIdentifier": "com.pellanova.pkg.gate", "PackageVersion": "3.1",
                                "InstallPrefixPath": "Applications/Tunnel Gate.app"})
disk.file(receipt + ".bom", 30_000, 40)
shared = disk.folder("/Library/Application Support/com.brindleworks.DrawingBoard")
disk.file(shared + "/Brushes.pack", 2 * MB, 60)
for path in [shared, shared + "/Brushes.pack"]:  # an installer gave the person's own files a place among the system's
    os.chown(path, disk.person, disk.staff)

# Left behind by apps whose developers have others here.
disk.file("~/Library/Caches/com.osterfold.RadioTuner/Stations.db", 2 * MB, 200)
disk.plist("~/Library/Preferences/com.osterfold.RadioTuner.plist", {"station": "98.4"}, 200)
disk.file("~/Library/Caches/net.playgrove.PixelGarden.helper/Cache.db", MB, 90)
disk.made("~/Library/Caches/com.osterfold.RadioTuner", 200)
disk.made("~/Library/Caches/net.playgrove.PixelGarden.helper", 90)
