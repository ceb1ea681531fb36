"""Preference files: healthy ones in every form, and broken ones."""
import plistlib

import disk

disk.plist("~/Library/Preferences/com.tarnwell.old.plist", {"theme": "dark"}, 300, binary=False)
disk.file("~/Library/Preferences/com.quillmere.text.plist", text='{\n    theme = dark;\n    "Recent Files" = ("a.txt", "b.txt");\n}\n', age=500)
disk.plist("~/Library/Preferences/.GlobalPreferences.plist", {"AppleLanguages": ["en-GB", "en"], "AppleLocale": "en_GB"})
whole = plistlib.dumps({"window": "80 60 900 600", "count": 3}, fmt=plistlib.FMT_BINARY)
disk.file("~/Library/Preferences/com.fernlocke.Recorder.helper.plist", text=whole[:len(whole) // 2], age=120)
disk.file("~/Library/Preferences/ByHost/com.oldmoor.Converter.0A1B2C3D.plist", text="<?xml version=\"1.0\"?>\n<plist><dict><key>a</key>", age=400)
