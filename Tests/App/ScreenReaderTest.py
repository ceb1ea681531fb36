"""What a screen reader is told without asking: what has the keyboard, and texts that bring news."""
from gi.repository import GLib

from Desktop import Desktop, until

with Desktop() as mac:
    import pyatspi
    told = []

    def tell(event):
        if event.detail1 and event.source is not None:
            told.append((event.type.split(":")[2], event.source.getRoleName(), event.source.name))

    def wait_until_told(*wanted):
        def is_told():
            while GLib.MainContext.default().iteration(False):
                pass
            return wanted in told
        until(is_told, lambda: "%r wasn't told, but: %s" % (wanted, told))

    pyatspi.Registry.registerEventListener(tell, "object:state-changed:focused", "object:state-changed:showing",
                                           "object:state-changed:checked")
    mac.launch()
    wait_until_told("focused", "dialog", "Welcome to Norvale")
    mac.press("Continue")
    mac.wait_until_gone("Welcome to Norvale")
    mac.key("ctrl+8")
    wait_until_told("showing", "notification", "Maintenance")
