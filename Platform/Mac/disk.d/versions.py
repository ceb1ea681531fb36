"""Versions of one tool side by side; a link names the one in use."""
import disk

for number, (version, age) in enumerate([("1.0.38", 90), ("1.0.41", 40), ("1.0.44", 10)]):
    disk.file(f"~/.local/share/claude/versions/{version}", 14_000_000 + number, age)
disk.link("~/.local/bin/claude", disk.home + "/.local/share/claude/versions/1.0.44")
