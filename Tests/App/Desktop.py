"""A Mac with a desktop that nobody sees, and the app on it. The app is read through the accessibility interface, as a
screen reader would, and gets real keys.

    with Desktop() as mac:
        mac.launch()
        mac.press("Continue")
        mac.key("ctrl+2")
        mac.wait_for_log("Show section: uninstaller")

The disk is small and stays the same from one launch to the next. With `Desktop(own_home=True)` the home folder isn't on
it: `home` is then a folder from outside, whose Library is a third one (`library`).
"""
import glob, hashlib, os, plistlib, shutil, subprocess, sys, tempfile, time

QUIET = dict(stdin=subprocess.DEVNULL, stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
PATIENCE = 20


class Desktop:
    def __init__(self, own_home=False):
        self.own_home = own_home

    def __enter__(self):
        if subprocess.run([os.environ["MAC"], "--check"], **QUIET).returncode:
            sys.exit(77)
        self.folder = tempfile.mkdtemp(dir="/var/tmp", prefix="norvale-desktop.")
        self.home = self.folder + ("-home" if self.own_home else "/Users/demo")
        self.library = self.home + "/Library"
        if self.own_home:
            self.library = self.folder + "-library-" + hashlib.sha256(self.home.encode() + b"\n").hexdigest()[:32]
            os.makedirs(self.home)
            self.give_to_person(self.home)
        self.helpers = []
        self.app = None
        try:
            self._start_desktop()
            global pyatspi
            import pyatspi  # reads the environment when it is imported
            # An app that takes a second to answer would otherwise count as one that shows nothing.
            pyatspi.Atspi.set_timeout(PATIENCE * 1000, PATIENCE * 1000)
        except BaseException:
            self.__exit__()
            raise
        return self

    def _start_desktop(self):
        read, write = os.pipe()
        # Without "-noreset" the screen begins anew whenever the only program on it ends.
        self._help("Xvfb", "-displayfd", str(write), "-screen", "0", "1440x900x24", "-nolisten", "tcp", "-noreset",
                   pass_fds=[write])
        os.environ["DISPLAY"] = ":" + os.read(read, 16).decode().strip()
        bus = subprocess.Popen(["dbus-daemon", "--session", "--nofork", "--print-address"],
                               stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
        self.helpers.append(bus)
        os.environ["DBUS_SESSION_BUS_ADDRESS"] = bus.stdout.readline().strip()
        os.environ.update(QT_ACCESSIBILITY="1", QT_LINUX_ACCESSIBILITY_ALWAYS_ON="1")
        self.accessibility = self._help("/usr/libexec/at-spi-bus-launcher", "--launch-immediately")
        self._help("openbox")
        until(lambda: succeeds("xdotool", "get_num_desktops"), "no window manager came")

    def _help(self, *command, **options):
        self.helpers.append(subprocess.Popen(command, **QUIET, **options))
        return self.helpers[-1]

    def __exit__(self, *_):
        if self.app and self.app.poll() is None:
            self.app.kill()
            self.app.wait()
        for helper in reversed(self.helpers):
            helper.terminate()
            helper.wait()
        for folder in glob.glob(self.folder + "*"):
            subprocess.run([os.environ["MAC"], "--remove", folder], **QUIET)
            shutil.rmtree(folder, ignore_errors=True)

    def give_to_person(self, folder):
        """Root makes files for the system. Anybody else is the person at the Mac, to whom they belong already."""
        if os.getuid() == 0:
            subprocess.run(["chown", "-R", "501:20", folder], check=True)

    # The Mac

    def run(self, script, *options):
        """What the person at the Mac does in a shell before the app is launched."""
        subprocess.run([os.environ["MAC"], *self._home_options(), *options, self.folder, "/bin/sh", "-c", script], check=True)

    def plug(self, direction):
        """The disk "Backup", "in" or "out"."""
        subprocess.run([os.path.join(os.path.dirname(os.environ["MAC"]), "plug"), direction, self.folder], check=True)

    def _home_options(self):
        return ["--home", self.home] if self.own_home else []

    # The app

    def launch(self, app=os.environ["NORVALE_APP"], *options):
        command = [os.environ["MAC"], *options, *self._home_options(), "--install", app, self.folder]
        self.app = subprocess.Popen(command + ["/Applications/Norvale.app/Contents/MacOS/Norvale"])

    def launch_app_store_edition(self):
        self.library = self.home + "/Library/Containers/com.norvale.Norvale/Data/Library"
        self.launch(os.environ["NORVALE_APP_STORE_APP"], "--app-store")

    def wait_for_end(self):
        """The exit status."""
        return self.app.wait(PATIENCE)

    def log(self):
        """The messages of the app's log."""
        path = os.path.join(self.library, "Logs/Norvale/app.log")
        with open(path) as file:
            return [line.rstrip("\n").split("] ", 2)[2] for line in file]

    def wait_for_log(self, text):
        """The app writes its log a moment after it did something."""
        until(lambda: any(text in message for message in self.log()),
              lambda: "%r is not in the log, but: %s" % (text, self.log()))

    # What it shows

    def find(self, name, role=None):
        """None when it isn't there."""
        def search(item):
            for child in item:
                # Debian 13 calls a "push button" a "button".
                if child.name == name and role in (None, child.getRoleName(), "push " + child.getRoleName()):
                    yield child
                yield from search(child)

        def look():
            try:
                return True, next(search(pyatspi.Registry.getDesktop(0)), None)
            except Exception:  # it changed while it was read
                return None
        return until(look, "what is shown never comes to rest")[1]

    def windows_in_front(self):
        """More than one as long as the one before hasn't heard of it."""
        try:
            return [window.name for app in pyatspi.Registry.getDesktop(0) for window in app
                    if window.getState().contains(pyatspi.STATE_ACTIVE)]
        except Exception:  # they changed while they were read
            return []

    def shown(self):
        """The names of everything that can be seen, for messages."""
        def names(item):
            for child in item:
                if child is not None:
                    yield from ([child.name] if child.name else [])
                    yield from names(child)
        return " | ".join(names(pyatspi.Registry.getDesktop(0)))

    def wait(self, name, role=None):
        return until(lambda: self.find(name, role), lambda: "%r is not there, but: %s" % (name, self._state()))

    def _state(self):
        """What is shown, and what the app did, for messages."""
        end = self.app.poll()
        return self.shown() + "\n" + ("\n".join(self.log()) if end is None else "The app has ended with %s" % end)

    def wait_until_gone(self, name):
        until(lambda: not self.find(name), "%r is still there" % name)

    # What a person does

    def press(self, name, role=None):
        """As soon as it is there and enabled."""
        def is_pressed():
            item = self.find(name, role)
            try:
                return item and item.queryAction().doAction(0)
            except Exception:  # it is disabled, or has just gone
                return False
        until(is_pressed, lambda: "%r can't be pressed. There is: %s" % (name, self._state()))

    def key(self, *keys):
        """For the window in front, which a new one becomes a moment after it can be read."""
        until(lambda: succeeds("xdotool", "getactivewindow", "getwindowname"), "no window is in front")
        subprocess.run(["xdotool", "key", *keys], check=True)

    def allow(self):
        """In System Settings. The app has to hear that it isn't in front anymore, or else it won't notice its return."""
        until(lambda: self.windows_in_front() == ["System Settings"],
              lambda: "System Settings alone isn't in front, but: %s" % self.windows_in_front())
        self.press("Allow")

    def allow_helper(self):
        """In System Settings, until the Mac knows."""
        def is_allowed():
            with open(os.path.join(self.folder, "private/var/db/com.apple.xpc.launchd/registered.plist"), "rb") as file:
                return plistlib.load(file)["com.norvale.Norvale.helper"]["Allowed"]
        self.allow()
        until(is_allowed, "the helper isn't allowed")

    def activate(self, window):
        """Brings the window of that title to the front."""
        until(lambda: succeeds("xdotool", "search", "--onlyvisible", "--name", "^%s$" % window, "windowactivate", "--sync"),
              "there is no window %r" % window)


def succeeds(*command):
    return subprocess.run(command, **QUIET).returncode == 0


def until(condition, complaint):
    end = time.monotonic() + PATIENCE
    while time.monotonic() < end:
        found = condition()
        if found:
            return found
        time.sleep(0.05)
    raise AssertionError(complaint() if callable(complaint) else complaint)
