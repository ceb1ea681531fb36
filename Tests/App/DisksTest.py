"""A disk that is pulled out while the app shows it, and comes back."""
from Desktop import Desktop


with Desktop() as mac:
    mac.launch()
    mac.press("Continue")
    mac.press("Disk Anatomy", "push button")
    mac.press("Macintosh HD", "push button")
    mac.press("Backup", "menu item")
    mac.press("Scan")
    mac.wait("Export", "push button")

    mac.plug("out")
    mac.press("Macintosh HD", "push button")
    mac.wait("Choose Folder…", "menu item")
    assert not mac.find("Backup")
    mac.key("Escape")

    mac.plug("in")
    mac.wait_until_gone("Choose Folder…")
    mac.press("Macintosh HD", "push button")
    mac.wait("Backup", "menu item")

    mac.press("Choose Folder…", "menu item")
    mac.press("Backup", "push button")
    mac.plug("out")
    mac.wait_until_gone("Backup")
