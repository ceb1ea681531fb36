"""Full Disk Access: missing at the first start, and there as soon as it was switched on in System Settings."""
import os

from Desktop import Desktop, until


with Desktop() as mac:
    mac.run("/usr/libexec/mac/full-disk-access refuse")
    mac.launch()
    mac.wait("Show App in Finder")
    mac.press("Open System Settings")
    mac.allow()
    safari = os.path.join(mac.folder, "Users/demo/Library/Safari")
    until(lambda: os.stat(safari).st_mode & 0o700, "Safari's folder stays closed")
    mac.activate("Norvale")
    mac.wait_until_gone("Show App in Finder")
    mac.wait_for_log("Full Disk Access: granted (Library/Safari readable)")
