"""Quitting in the middle of a search: the app ends in order, and what was copied in it can still be pasted."""
import os, subprocess

from Desktop import Desktop, until

with Desktop() as mac:
    mac.run("fallocate -l 60MB ~/Movies/film.mov; for i in 1 2 3 4 5 6 7 8; do mkdir ~/Pictures/$i; "
            "cp /usr/share/backgrounds/*.jpg ~/Pictures/$i; done")
    manager = subprocess.Popen([os.path.join(os.path.dirname(__file__), "clipboard-manager")], stdout=subprocess.PIPE)
    mac.helpers.append(manager)
    manager.stdout.readline()

    mac.launch()
    mac.press("Continue")
    mac.wait_until_gone("Welcome to Norvale")
    mac.press("Big & Forgotten", "radio button")
    mac.press("Scan")
    film = mac.wait("film.mov", "label").queryComponent().getExtents(0)
    subprocess.run(["xdotool", "mousemove", str(film.x + 5), str(film.y + 5), "click", "3"], check=True)
    mac.press("Copy Path")
    mac.wait_until_gone("Copy Path")

    mac.press("Similar Images", "radio button")
    mac.wait_for_log("Show section: similarImages")
    mac.press("Scan")
    until(lambda: sum(line.startswith("Scan start") for line in mac.log()) == 2, "the second search doesn't begin")
    mac.key("ctrl+q")
    assert mac.wait_for_end() == 0
    assert "Quit" in mac.log(), mac.log()
    manager.terminate()
    assert manager.stdout.read() == b"/Users/demo/Movies/film.mov\n"
