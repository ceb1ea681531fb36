"""A disk that is pulled out while the app shows it, and comes back."""
from Desktop import Desktop, until


with Desktop() as mac:
    def close_menu():
        mac.key("Escape")
        mac.wait_until_gone("Choose Folder…")

    def menu_has_backup():
        """An open menu stays as it is, so it is opened anew each time."""
        mac.press("Macintosh HD", "push button")
        mac.wait("Choose Folder…", "menu item")
        return mac.find("Backup", "menu item") or close_menu()

    mac.launch()
    mac.press("Continue")
    mac.press("Disk Anatomy", "radio button")
    mac.press("Macintosh HD", "push button")
    mac.press("Backup", "menu item")
    mac.press("Scan")
    mac.wait("Export", "push button")

    mac.plug("out")
    mac.press("Macintosh HD", "push button")
    mac.wait("Choose Folder…", "menu item")
    assert not mac.find("Backup")
    close_menu()

    mac.plug("in")
    until(menu_has_backup, "the disk isn't offered again")
    mac.press("Choose Folder…", "menu item")
    mac.press("Backup", "radio button")
    mac.plug("out")
    mac.wait_until_gone("Backup")
