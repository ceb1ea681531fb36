"""The window, its sections and menus, help, and the ways to quit."""
from Desktop import Desktop, until


def in_order(lines, beginnings):
    """Whether lines that begin like this follow each other, with others between them."""
    rest = iter(lines)
    return all(any(line.startswith(beginning) for line in rest) for beginning in beginnings)


def width_of_help(mac):
    return mac.wait("Norvale Help").queryComponent().getExtents(0).width


with Desktop() as mac:
    mac.launch()
    mac.wait("Welcome to Norvale")
    mac.app.terminate()  # no sheet holds that up
    assert mac.wait_for_end() == 0 and mac.log()[-1] == "Quit"

    mac.launch()
    mac.wait("Welcome to Norvale")
    mac.key("ctrl+2")  # the sheet is in the way
    mac.press("Continue")
    mac.wait_until_gone("Welcome to Norvale")

    mac.key("ctrl+8")
    mac.wait_for_log("Show section: maintenance")
    mac.press("Duplicates", "radio button")
    mac.wait_for_log("Show section: duplicates")
    mac.key("Down")
    mac.wait_for_log("Show section: similarImages")

    mac.press("Window", "menu item")
    mac.press("Big & Forgotten", "menu item")
    mac.wait_for_log("Show section: bigAndForgotten")

    mac.press("Norvale", "menu item")
    mac.press("About Norvale", "menu item")
    until(lambda: "Version " in mac.shown(), "the app said nothing about itself")  # and does until it ends
    mac.key("ctrl+shift+slash")
    mac.wait("More Help…")
    mac.wait_for_log("Help: show topic=big-and-forgotten")
    own = width_of_help(mac)
    mac.key("super+ctrl+f")
    until(lambda: width_of_help(mac) > own, "Help isn't in full screen")
    mac.key("alt+F4")
    until(lambda: set(mac.windows_in_front()) - {"Norvale Help"}, "Help is still open")
    mac.key("ctrl+shift+slash")
    until(lambda: width_of_help(mac) > own, "Help isn't in full screen again")
    mac.key("super+ctrl+f")
    until(lambda: width_of_help(mac) == own, lambda: "Help has lost its size: %s, not %s" % (width_of_help(mac), own))
    mac.key("ctrl+q")
    assert mac.wait_for_end() == 0
    log = mac.log()
    assert in_order(log, ["Launch: Norvale", "Log file: /Users/demo/", "Access restored: home=", "Show section: cleanup",
                          "Showing access onboarding (home=notRequired)", "Updater: started",
                          "Access onboarding completed", "Show section: maintenance"]), log
    assert log[-1] == "Quit" and "Show section: uninstaller" not in log, log

    mac.launch()
    mac.press("close button")
    assert mac.wait_for_end() == 0
    log = mac.log()
    assert log[-1] == "Quit" and sum(line.startswith("Showing access onboarding") for line in log) == 2, log
