"""Norvale updates itself: to the newer version in the build folder, but only as that was signed. Its helper follows."""
import json
import os
import plistlib
import shutil
import subprocess
import tempfile

from Desktop import Desktop, until


def change(path, edit):
    with open(path, "rb") as file:
        content = edit(file.read())
    with open(path, "wb") as file:
        file.write(content)


def sign(*arguments):
    subprocess.run([os.environ["MAC_SYSTEM"] + "/usr/bin/codesign", *arguments], check=True)


def build_newer(app):
    """What raising the version and building does, without compiling anything."""
    change(app + "/Contents/Info.plist", lambda info: plistlib.dumps(
        plistlib.loads(info) | {"CFBundleShortVersionString": "9.0", "CFBundleVersion": "9.0"}))
    change(app + "/Contents/Resources/updates.json", lambda _: json.dumps({"displayVersion": "9.0", "version": "9.0"}).encode())
    sign("--identifier", "com.norvale.Norvale.helper", "--developer", "Next", app + "/Contents/MacOS/NorvaleHelper")
    sign(app)


with Desktop() as mac, tempfile.TemporaryDirectory(dir="/var/tmp") as folder:
    def check_for_updates():
        mac.press("Norvale", "menu item")
        mac.press("Check for Updates…", "menu item")

    def helper_starts():
        log = mac.folder + "/Library/Logs/Norvale/helper.log"
        if not os.path.exists(log):
            return 0
        with open(log) as file:
            return file.read().count("Helper listening:")

    app = shutil.copytree(os.environ["NORVALE_APP"], folder + "/Norvale.app")
    rules = app + "/Contents/Resources/NorvaleKit_CleanupEngine.bundle/Contents/Resources/cleanup-rules.json"
    mac.launch(app)
    mac.wait("Welcome to Norvale")
    mac.wait_for_log("Updater: up to date")
    build_newer(app)
    check_for_updates()
    mac.press("Install and Relaunch")
    mac.wait("Norvale 9.0 can’t be installed now.")  # the sheet is in the way
    mac.press("OK")

    mac.press("Continue")
    mac.press("Maintenance", "radio button")
    mac.press("Install Helper…")
    mac.allow_helper()
    mac.activate("Norvale")
    until(lambda: helper_starts() == 1, "the helper was not started")

    change(rules, lambda text: text + b" ")
    check_for_updates()
    mac.wait("Norvale 9.0 can’t be installed.")
    mac.press("OK")
    mac.wait_for_log("cleanup-rules.json was changed")

    change(rules, lambda text: text[:-1])
    check_for_updates()
    mac.press("Install and Relaunch")
    until(lambda: mac.log()[-1] != "Quit" and sum(line.startswith("Launch: Norvale 9.0") for line in mac.log()) == 1,
          "the new version was not started")
    mac.wait("Maintenance", "radio button")
    until(lambda: helper_starts() == 2, "the helper was not replaced")
    assert "Norvale.update" not in " ".join(os.listdir(mac.folder + "/Applications"))
    mac.activate("Norvale")
    mac.key("ctrl+q")
    assert mac.wait_for_end() == 0

    # Built by somebody else, it is another app: its helper must be allowed anew.
    for program, identifier in ("Norvale", "com.norvale.Norvale"), ("NorvaleHelper", "com.norvale.Norvale.helper"):
        sign("--key", folder + "/key", "--identifier", identifier, app + "/Contents/MacOS/" + program)
    mac.launch(app)
    mac.press("Maintenance", "radio button")
    mac.wait("Install Helper…")
