"""The edition of the App Store: it sees only the folders that people choose, and remembers what it was granted."""
import os

from Desktop import Desktop, until

NO_ACCESS = ("Norvale has no access to the original folder of “film.mov”. Choose that folder with “Choose Folder…”, "
             "then put back again.")

with Desktop() as mac:
    def grant():
        mac.press("Grant Access…")  # the first of those that are left
        mac.press("Grant Access")
        mac.wait_until_gone("Grant Access")

    def choose_downloads():
        mac.press("demo", "push button")
        mac.press("Choose Folder…")
        mac.press("Downloads", "radio button")
        mac.press("Search", "push button")
        mac.wait_until_gone("Search")

    def remove(film):
        mac.press("Move %s to the Trash" % os.path.basename(film))
        mac.press("Move to Trash…")
        mac.press("Move to Trash")
        mac.wait("Moved 1 file to the Trash")
        assert not os.path.exists(film)
        close_sheet()

    def close_sheet():
        mac.press("Done")
        mac.wait_until_gone("Done")

    mac.run("mkdir -p ~/Downloads ~/Library/Safari; fallocate -l 60MB ~/Downloads/film.mov; "
            "fallocate -l 60MB /Volumes/Backup/old.mov")
    film, old = mac.home + "/Downloads/film.mov", mac.folder + "-backup/old.mov"

    mac.launch_app_store_edition()
    mac.wait("Needed to find caches, logs and other junk in your Home folder.")
    mac.press("Continue")
    mac.wait_until_gone("Welcome to Norvale")
    mac.key("ctrl+8")
    mac.wait_for_log("Show section: privacy")
    assert not mac.find("Maintenance")
    mac.press("Norvale", "menu item")
    mac.wait("Quit Norvale", "menu item")
    assert not mac.find("Check for Updates…")
    mac.key("Escape")

    mac.press("Big & Forgotten", "radio button")
    choose_downloads()
    mac.press("Scan")
    remove(film)
    mac.press("Downloads", "push button")
    mac.press("Backup", "menu item")
    mac.press("Grant Access")
    remove(old)
    mac.key("ctrl+q")
    assert mac.wait_for_end() == 0

    mac.launch_app_store_edition()
    mac.press("Continue")
    mac.wait_until_gone("Welcome to Norvale")
    mac.press("Big & Forgotten", "radio button")
    mac.press("Recently Removed")
    mac.press("Put Back")  # the last one that was removed
    mac.wait("Put back 1 of 1 file.")
    assert os.path.exists(old)
    mac.press("Put Back")
    mac.wait(NO_ACCESS)
    close_sheet()
    choose_downloads()
    mac.press("Recently Removed")
    mac.press("Put Back")
    mac.wait("Put back 1 of 1 file.")
    assert os.path.exists(film)
    close_sheet()
    mac.press("Uninstaller", "radio button")
    grant()
    grant()
    mac.key("ctrl+q")
    assert mac.wait_for_end() == 0

    mac.launch_app_store_edition()
    mac.wait("Scan")
    assert not mac.find("Welcome to Norvale")
    mac.press("Scan")
    mac.wait_for_log("Cleaner scan done: ")
    scan = next(line for line in mac.log() if line.startswith("Cleaner scan done: "))
    assert " selected=0 " in scan and " fullDisk=true " in scan, "its own log is no junk: " + scan
    mac.app.terminate()
    assert mac.wait_for_end() == 0
    log = mac.log()
    assert log[-1] == "Quit", log
    assert not any(line.startswith("Sandbox mismatch") for line in log), log
    assert any(line.startswith("Access restored: home=granted applications=granted") for line in log), log
    assert not os.path.exists(mac.folder + "/Users/demo/Library/Logs/Norvale"), "both editions keep their files in one place"
