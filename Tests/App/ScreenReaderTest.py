"""What a screen reader is told without asking: what has the keyboard, and texts that bring news."""
import contextlib, signal, threading

from gi.repository import GLib

from Desktop import Desktop, until


@contextlib.contextmanager
def slowed(program):
    """As on a busy machine: it works for a moment, and then has to wait."""
    is_over = threading.Event()

    def hold():
        while not is_over.wait(0.01):
            program.send_signal(signal.SIGSTOP)
            is_over.wait(0.3)
            program.send_signal(signal.SIGCONT)
    holding = threading.Thread(target=hold)
    holding.start()
    try:
        yield
    finally:
        is_over.set()
        holding.join()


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
    with slowed(mac.accessibility):  # the first window comes before the app is connected
        mac.launch()
        wait_until_told("focused", "dialog", "Welcome to Norvale")
    mac.app.terminate()
    mac.wait_for_end()
    told.clear()

    mac.launch()
    wait_until_told("focused", "dialog", "Welcome to Norvale")
    mac.press("Continue")
    mac.wait_until_gone("Welcome to Norvale")
    mac.key("ctrl+8")
    wait_until_told("showing", "notification", "Maintenance")
