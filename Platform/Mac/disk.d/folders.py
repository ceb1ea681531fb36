"""Folders in folders, as a person's work grows: what a map of the disk is for."""
import os

import disk

unit = 300_000

work = {
    "Harbour film": {
        "Takes": {"Morning": {"Boats": [31, 24, 18, 9], "Gulls": [14, 6], "Nets": [8, 3, 2]},
                  "Evening": {"Lights": [22, 12, 7], "Ferry": [16, 5]},
                  "Interviews": {"Captain": [19, 11], "Harbour master": [13]}},
        "Sound": {"Wind": [9, 7, 4], "Music": {"Drafts": [6, 5, 3, 2], "Final": [12]}},
        "Cuts": [28, 17, 8],
    },
    "Weather station": {
        "Measurements": {str(year): {f"{month:02}": [1 + (year * month) % 4, 1] for month in range(1, 13)} for year in (2022, 2023, 2024)},
        "Charts": {"Rain": [6, 4, 3], "Storms": {"March": [5, 2], "October": [7, 3, 1]}},
        "Firmware": {"Builds": {"Debug": [15, 4], "Release": [9]}, "Sources": [2, 1, 1]},
    },
    "Garden plans": {"House": {"Drawings": [11, 8, 5, 2], "Models": {"Roof": [9, 4], "Windows": [3, 3, 2]}},
                     "Pond": {"Photos": [7, 6, 6, 4], "Sketches": [2, 1]}},
    "Letters to the editor": [1, 1],
}


def fill(path, content):
    if isinstance(content, dict):
        for name, inside in content.items():
            fill(f"{path}/{name}", inside)
        return
    name = os.path.basename(path)
    for number, size in enumerate(content):
        disk.file(f"{path}/{name} {number + 1}.dat", size * unit, 20 + 7 * number)


fill("~/Projects", work)

# Thousands of small files in one folder.
for number in range(1, 4001):
    disk.file(f"~/Projects/Stamp collection/Stamp {number}.txt", 500 + number % 7 * 4000, 100 + number % 300)

# One film with two names, and a folder that only its former owner may read.
film = disk.real("~/Projects/Harbour film/Cuts/Cuts 1.dat")
disk.folder("~/Projects/Harbour film/To send")
os.link(film, disk.real("~/Projects/Harbour film/To send/Harbour film.dat"))
disk.file("~/Projects/From the old Mac/Private/Diary.txt", 5 * unit, 900)
private = disk.real("~/Projects/From the old Mac/Private")
os.chown(private, 0, 0)
os.chmod(private, 0o700)

# As on every Mac: searches of the whole disk pass it by.
disk.made("/private", flags=disk.hidden)
