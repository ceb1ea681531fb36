"""An app that an administrator installed: locked until the helper is allowed, then gone with its files, and back again."""
import os

from Desktop import Desktop


with Desktop() as mac:
    app = os.path.join(mac.folder, "Applications/Example.app")
    cache = os.path.join(mac.folder, "Library/Caches/org.example.app")
    mac.run("""mkdir -p /Applications/Example.app/Contents /Library/Caches/org.example.app
        echo "<plist><dict><key>CFBundleIdentifier</key><string>org.example.app</string></dict></plist>" \
            >/Applications/Example.app/Contents/Info.plist""", "--user", "0")

    mac.launch()
    mac.press("Continue")
    mac.press("Uninstaller", role="radio button")
    mac.press("Scan")
    mac.wait("Example")
    assert not mac.find("Uninstall Example")
    mac.press("Install Helper…")
    mac.allow_helper()
    mac.activate("Norvale")
    mac.press("Uninstall Example")
    mac.press("Uninstall…")
    mac.press("Move to Trash")
    mac.wait("Example, Moved to Trash with 1 related file")
    assert not os.path.exists(app) and not os.path.exists(cache)
    mac.press("Put Back")
    mac.wait("Put back 2 items to their original places.")
    assert os.path.exists(app + "/Contents/Info.plist") and os.path.exists(cache)
    mac.key("Return")
    mac.wait_until_gone("Done")
