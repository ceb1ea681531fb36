"""Sample apps: real bundles with a program that runs, an icon and a signature."""
import os
import shutil
import struct
import tempfile

import disk

_icons, _own = [], []
_program = "/usr/libexec/mac/disk/System/Library/CoreServices/Dock.app/Contents/MacOS/Dock"
_keys = tempfile.mkdtemp()  # each developer signs with a key of his own, which nobody needs later


def _icon(path, letter, colour):
    """Draws the picture and wraps it as the one picture of an icon file."""
    picture = path + ".png"
    disk.run("convert", "-size", "256x256", "xc:none", "-fill", colour, "-draw", "roundrectangle 20,20 236,236 48,48",
             "-fill", "white", "-gravity", "center", "-pointsize", "140", "-annotate", "0", letter, picture)
    return picture, path


def program(path, identifier, developer, groups=()):
    """A program that runs, signed by its developer."""
    path = disk.copy(_program, path)
    os.chmod(path, 0o755)
    key = f"{_keys}/{developer}.pem"
    arguments = [option for group in groups for option in ("--group", group)]
    disk.run("/usr/bin/codesign", "--key", key, "--identifier", identifier, "--developer", developer, *arguments, path)
    if not os.path.exists(key):
        disk.wait()  # the first one makes the key


def app(name, identifier, developer, colour, version="1.0", size=20_000_000, used=3, folder="/Applications", groups=(), info=(), mine=True):
    """`mine`: the person dragged the app into its folder; else an installer or the system put it there."""
    bundle = disk.real(f"{folder}/{name}.app")
    contents = bundle + "/Contents"
    disk.plist(contents + "/Info.plist", {
        "CFBundleName": name, "CFBundleDisplayName": name, "CFBundleIdentifier": identifier, "CFBundleExecutable": name,
        "CFBundleIconFile": "AppIcon", "CFBundlePackageType": "APPL", "CFBundleShortVersionString": version,
        "CFBundleVersion": version, **dict(info)}, binary=False)
    program(f"{contents}/MacOS/{name}", identifier, developer, groups)
    disk.file(contents + "/Resources/Assets.car", size)
    _icons.append(_icon(contents + "/Resources/AppIcon.icns", name[0], colour))
    disk._attributes.append(f"0 {int(disk.now - 200 * 86400)} {int(disk.now - used * 86400)} 0 0 {bundle}\n")
    if mine:
        _own.append(bundle)
    return bundle


def library(identifier, name, support=1, caches=2):
    """The usual places of an app's files."""
    disk.file(f"~/Library/Application Support/{name}/Data.store", support * 1_000_000, 12)
    disk.file(f"~/Library/Caches/{identifier}/Cache.db", caches * 1_000_000, 2)
    disk.file(f"~/Library/Caches/{identifier}/fsCachedData/3F0C1E", caches * 1_000_000 // 8, 2)
    disk.plist(f"~/Library/Preferences/{identifier}.plist", {"NSWindow Frame Main": "80 60 900 600 0 0 1440 900 ", "launches": 12}, 2)
    disk.file(f"~/Library/Saved Application State/{identifier}.savedState/windows.plist", 4000, 2)
    disk.file(f"~/Library/HTTPStorages/{identifier}/httpstorages.sqlite", 40_000, 2)
    disk.file(f"~/Library/Logs/{name}/{name}.log", 200_000, 1)


def finish():
    """Ends the work on the apps made so far."""
    disk.wait()
    for picture, icon in _icons:
        with open(picture, "rb") as file:
            image = file.read()
        disk.file(icon, text=b"icns" + struct.pack(">I", len(image) + 16) + b"ic08" + struct.pack(">I", len(image) + 8) + image)
        os.remove(picture)
    for bundle in _own:
        disk.run("chown", "-R", f"{disk.person}:{disk.staff}", bundle)
    disk.wait()
    _icons.clear()
    _own.clear()
    shutil.rmtree(_keys, ignore_errors=True)
