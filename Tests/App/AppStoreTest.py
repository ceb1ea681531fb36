"""The edition of the App Store: it asks for folders at its first start, and remembers what it got."""
import os

from Desktop import Desktop, until


with Desktop() as mac:
    def grant():
        mac.press("Grant Access…")  # the first of those that are left
        mac.press("Grant Access")
        mac.wait_until_gone("Grant Access")

    mac.launch_app_store_edition()
    mac.wait("Welcome to Norvale")
    grant()
    mac.wait("Norvale can look for junk in your Home folder.")
    grant()
    mac.wait("Norvale can move apps you uninstall to the Trash.")
    mac.press("Continue")
    mac.wait_until_gone("Welcome to Norvale")

    mac.key("ctrl+8")
    until(lambda: mac.log()[-1] == "Show section: privacy", "the eighth section is another")
    assert not mac.find("Maintenance")
    mac.press("Norvale", "menu item")
    mac.wait("Quit Norvale", "menu item")
    assert not mac.find("Check for Updates…")
    mac.key("Escape", "ctrl+q")
    assert mac.wait_for_end() == 0

    mac.launch_app_store_edition()
    mac.wait("Scan")
    assert not mac.find("Welcome to Norvale")
    mac.app.terminate()
    assert mac.wait_for_end() == 0
    log = mac.log()
    assert log[-1] == "Quit", log
    assert not any(line.startswith("Sandbox mismatch") for line in log), log
    assert any(line.startswith("Access restored: home=granted applications=granted") for line in log), log
    assert not os.path.exists(mac.folder + "/Users/demo/Library/Logs/Norvale"), "both editions keep their files in one place"
