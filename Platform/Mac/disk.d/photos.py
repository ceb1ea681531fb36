"""Photos, some of them nearly the same: bursts, crops, exposures, smaller copies and other formats. The photographs come
from the packages lomiri-wallpapers-16.04 and python-matplotlib-data."""
import os
import textwrap

import disk

os.environ["MAGICK_THREAD_LIMIT"] = "1"  # many run side by side

convert = ["convert", "-define", "png:exclude-chunk=gAMA"]  # newer versions leave it out in any case
photographs = "/usr/share/backgrounds/"
font = "/usr/share/fonts/truetype/noto/NotoSerif-Regular.ttf"


def cropped(percent):
    return ["-gravity", "center", "-crop", f"{percent}%x{percent}%+0+0", "+repage"]


def moved(percent, angle):  # the next shot by hand
    return ["-rotate", str(angle), *cropped(percent)]


def lighter(factor):
    return ["-evaluate", "multiply", str(factor)]


small, vivid, sideways = ["-resize", "75%", "-quality", "95"], ["-modulate", "100,125"], ["-rotate", "-90"]

# Where the photo comes from, the day and minute when it was taken, and its files: name, seconds, what was done to it.
scenes = [
    ("picosdeeuropa_by_Aitzol_Berasategi.jpg", "2025:06:14 10:20", {
        "~/Pictures/Holiday/IMG_2041.jpg": (5, []), "~/Pictures/Holiday/IMG_2042.jpg": (7, moved(95, 0.5)),
        "~/Pictures/Holiday/IMG_2043.jpg": (8, moved(95, -0.8)), "~/Pictures/Holiday/IMG_2044.jpg": (31, moved(92, 1.5))}),
    ("sunset_by_Aitzol_Berasategi.jpg", "2025:06:14 21:08", {
        "~/Pictures/Holiday/IMG_2077.jpg": (11, []), "~/Pictures/Holiday/IMG_2078.jpg": (12, lighter(1.25)),
        "~/Pictures/Holiday/IMG_2079.jpg": (13, lighter(0.75))}),
    ("life_by_Aitzol_Berasategi.jpg", "2025:06:15 12:40", {
        "~/Pictures/Holiday/IMG_2103.jpg": (2, []), "~/Pictures/Holiday/IMG_2103 edited.jpg": (2, vivid),
        "~/Pictures/For Mum/Stream.jpg": (2, small)}),
    ("friends_by_Aitzol_Berasategi.jpg", "2025:06:16 09:15", {  # upright; the second is stored lying on its side
        "~/Pictures/Holiday/IMG_2130.jpg": (40, []), "~/Pictures/Holiday/IMG_2131.jpg": (43, moved(95, 0.6) + sideways),
        "~/Pictures/Holiday/IMG_2132.jpg": (44, cropped(88))}),
    ("Wine_by_Jakkub_Mede.jpg", "2025:03:02 19:30", {
        "~/Pictures/Living room.jpg": (0, []), "~/Pictures/Living room 2.jpg": (4, moved(94, -1))}),
    ("seeding_by_Clements_Engelhardt.jpg", "2025:05:09 07:55", {
        "~/Pictures/Garden/Dandelions.jpg": (20, []), "~/Pictures/Garden/Dandelions.png": (20, small),
        "~/Pictures/Garden/Dandelions print.tiff": (20, small), "~/Pictures/Garden/Dandelions web.webp": (20, [])}),
    ("Dragonfly_by_Bolly.jpg", "2025:08:21 15:02", {  # live: a video lies beside each
        "~/Pictures/Garden/IMG_2290.jpg": (33, []), "~/Pictures/Garden/IMG_2291.jpg": (35, moved(95, 0.7))}),
    ("Picture_0B_by_freespace.jpg", "2025:09:01 13:13", {
        "~/Pictures/Kitchen/Fig.jpg": (9, []), "~/Pictures/Kitchen/Fig close.jpg": (19, cropped(85)),
        "~/Movies/CapCut/User Data/Projects/Figs/Cover.jpg": (9, small)}),
    ("/usr/share/matplotlib/mpl-data/sample_data/grace_hopper.jpg", "2024:12:24 18:00", {
        "~/Pictures/Family/Portrait.jpg": (1, []), "~/Pictures/Family/Portrait 2.jpg": (3, ["-blur", "0x3"]),
        "~/Pictures/Family/Portrait 3.jpg": (4, moved(94, 1))}),
] + [(name + ".jpg", "2025:04:12 11:%02d" % minute, {f"~/Pictures/Album/{title}.jpg": (0, [])}) for minute, (name, title) in enumerate([
    ("aitzgorri_by_Aitzol_Berasategi", "Mountains"), ("Bridge_by_Sander_Klootwijk", "Bridge"), ("free_by_Peter_Nerlich", "Bird"),
    ("greentock_by_Peter_Nerlich", "Clock"), ("Picture_1A_by_freespace", "Brushes")])]

for source, minute, files in scenes:  # read at a smaller size, once for all files of a scene
    variants = []
    for path, (second, change) in files.items():
        disk.folder(path.rsplit("/", 1)[0])
        variants += ["(", "+clone", *change, "-write", disk.real(path), "+delete", ")"]
    disk.run(*convert, "-define", "jpeg:size=800x800", os.path.join(photographs, source), "-quality", "92", *variants, "null:")

# A page, photographed twice, and a screenshot of it in two sizes.
words = "The ferry leaves the harbour at seven and reaches the island an hour later. Tickets are sold on board. " * 22
page = ["-size", "900x1300", "xc:#fbfaf5", "-fill", "#222222", "-font", font, "-pointsize", "23", "-annotate", "+70+100",
        textwrap.fill(words, 62)]
grain = ["-attenuate", "0.3", "+noise", "Uniform"]
papers = {"~/Documents/Scans/Timetable.jpg": ["-background", "#6b4a2f", "-rotate", "2", *grain],
          "~/Documents/Scans/Timetable 2.jpg": ["-background", "#6b4a2f", "-rotate", "-1", *grain],
          "~/Desktop/Screenshot 1.png": [],
          "~/Desktop/Screenshot 2.png": ["-resize", "85%"]}
for path, change in papers.items():
    disk.folder(path.rsplit("/", 1)[0])
    disk.run(*convert, *page, *change, "-quality", "88", disk.real(path))
disk.wait()

for source, minute, files in scenes:
    for path, (second, change) in files.items():
        turned = ["-Mset Exif.Image.Orientation 6"] if change[-2:] == sideways else []
        disk.run("exiv2", f"-Mset Exif.Photo.DateTimeOriginal {minute}:{second:02}", *turned, disk.real(path))
disk.wait()
for name in "~/Pictures/Holiday/IMG_2103", "~/Pictures/Garden/IMG_2290":  # as phones store them
    disk.run("heif-enc", "-q", "60", "-p", "preset=ultrafast", "-p", "x265:pools=none", "-o", disk.real(name + ".heic"), disk.real(name + ".jpg"))
disk.wait()

age = 300
for path in [path for scene in scenes for path in scene[2]] + list(papers) + ["~/Pictures/Holiday/IMG_2103.heic", "~/Pictures/Garden/IMG_2290.heic"]:
    disk.made(path, age)
    age -= 1
for name in "IMG_2290", "IMG_2291":
    disk.file(f"~/Pictures/Garden/{name}.mov", 2_400_000, 200)
disk.file("~/Pictures/Holiday/IMG_2150.jpg", 250_000, 290)  # nobody can read it
disk.copy("~/Pictures/Holiday/IMG_2041.jpg", "~/Desktop/Mountain path.jpg", 10)
disk.copy("~/Pictures/Holiday/IMG_2041.jpg", "~/Pictures/Photos Library.photoslibrary/originals/0/0A1B.jpg", 300)
