"""A home folder from outside is another mount than the Mac's disk, and its Library a third one: an app and its files move to
the Trash and back between them all the same, with the Finder, too."""
import os
import plistlib
import subprocess

from Desktop import Desktop

with Desktop(own_home=True) as mac:
    app = os.path.join(mac.folder, "Applications/Example.app")
    files = [os.path.join(mac.library, name, "org.example.app") for name in ("Caches", "Application Support")]
    for folder in app + "/Contents", *files:
        os.makedirs(folder)
    with open(app + "/Contents/Info.plist", "wb") as file:
        plistlib.dump({"CFBundleIdentifier": "org.example.app"}, file)
    for folder in app, mac.library:
        mac.give_to_person(folder)

    mac.run("""set -e
        launchctl trash /Applications/Example.app
        test -e ~/.Trash/Example.app
        launchctl put-back ~/.Trash/Example.app""")

    # Each folder has a Library of its own. The one that all once shared goes to the next folder without one.
    shared, work = mac.folder + "-library", mac.home + "/Work"
    for folder in shared + "/History", work:
        os.makedirs(folder)
    for folder in shared, work:
        mac.give_to_person(folder)
    mac.run("test ! -e ~/Library/History")
    mac.run("test -e ~/Library/History", "--home", work)
    mac.run("test ! -e ~/Library/History")

    os.rename(work + "/Library", work + "/Old Library")
    os.symlink("Old Library", work + "/Library")
    refused = subprocess.run([os.environ["MAC"], "--home", work, "--check"], capture_output=True, text=True)
    assert refused.returncode == 1 and "rename the link, or name another folder" in refused.stderr, refused

    mac.launch()
    mac.press("Continue")
    mac.wait_for_log("Full Disk Access: granted (Library/Safari readable)")
    mac.press("Uninstaller", role="radio button")
    mac.press("Scan")
    mac.press("Uninstall Example")
    mac.press("Uninstall…")
    mac.press("Move to Trash")
    mac.wait("Example, Moved to Trash with 2 related files")
    assert not any(map(os.path.exists, [app, *files]))
    assert os.path.exists(mac.home + "/.Trash/Example.app/Contents/Info.plist")
    mac.press("Put Back")
    mac.wait("Put back 3 items to their original places.")
    assert all(map(os.path.exists, [app + "/Contents/Info.plist", *files]))
    assert os.listdir(mac.home + "/.Trash") == []
