"""The privileged helper as a person meets it: installed, allowed in System Settings, and cleaning the system's caches."""
import os

from Desktop import Desktop


with Desktop() as mac:
    junk = os.path.join(mac.folder, "Library/Caches/org.example.tool/file")
    os.makedirs(os.path.dirname(junk))
    with open(junk, "w") as file:
        file.write("x" * 5_000_000)

    mac.launch()
    mac.press("Continue")
    mac.press("Scan")
    mac.press("Install Helper…")
    mac.allow_helper()
    mac.press("Scan")
    mac.press("Clean 5 MB")
    mac.press("Clean")
    mac.wait("1 item removed")
    assert not os.path.exists(junk)
